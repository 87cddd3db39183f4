import { install, later } from './install.ts'

const PHOTO = `<svg xmlns="http://www.w3.org/2000/svg" width="1200" height="1600" viewBox="0 0 120 160">
  <path fill="#bfe3f5" d="M0 0h120v160H0z"/>
  <circle cx="88" cy="36" r="13" fill="#ffd76e"/>
  <path fill="#7fb59a" d="M0 112l34-44 26 32 18-20 42 50v30H0z"/>
  <path fill="#5b9a7d" d="M0 132q60-24 120 6v22H0z"/>
</svg>`

/** What lies on the phone, by address: the photo that the camera takes. */
const files = new Map([
  ['file:///storage/photo.jpg', new File([PHOTO], 'photo.jpg', { type: 'image/svg+xml' })],
])

/** A file that is there, but can't be opened. */
const LOCKED_FILE = 'file:///storage/locked.jpg'

install('resolveLocalFileSystemURL', (address, found, failed) => {
  const file = files.get(address)
  if (file) later(found, { file: (opened) => later(opened, file) })
  else if (address === LOCKED_FILE)
    later(found, { file: (_, refused) => later(refused, { code: 4 }) })
  else later(failed, { code: 1 })
})

// The web view of a real shell shows the phone's pictures. Chromium refuses them to pages from elsewhere.
HTMLImageElement.prototype.setAttribute = function (name: string, value: string) {
  const file = name === 'src' && files.get(value)
  Element.prototype.setAttribute.call(this, name, file ? URL.createObjectURL(file) : value)
}
const source = Object.getOwnPropertyDescriptor(HTMLImageElement.prototype, 'src')
Object.defineProperty(HTMLImageElement.prototype, 'src', {
  ...source,
  set(this: HTMLImageElement, address: string) {
    this.setAttribute('src', address)
  },
})
