// Makes pictures smaller before they are uploaded. All of it at once: whoever has a page to keep smooth
// takes pixels.ts and conversions.ts there, and codecs.ts in a worker.
export { jpeg_encode, optipng_compress, quant_process, set_path } from './codecs.ts'
export {
  blob_to_arrayBuffer,
  get_base64_img_from_array_buffer,
  get_file_from_array_buffer,
  imagedata_to_blob,
} from './conversions.ts'
export { get_file_img_info, get_string_img_info, resize_image } from './pixels.ts'
