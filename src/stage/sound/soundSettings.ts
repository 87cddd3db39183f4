/** A host changes them before it uses the sound module. */
export const soundSettings = {
  /** The folder of the recorded notes: "A0.mp3" to "C8.mp3". */
  sample_base: '',
  /** Tells the console what goes on. */
  development: false,
}
