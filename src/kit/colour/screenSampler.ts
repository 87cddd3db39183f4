/**
 * Opens the browser's EyeDropper and hands the picked colour to onColor in capitals. Without that
 * interface it calls onMissing instead. Failures are logged, not thrown.
 */
interface ScreenSampler {
  open(): Promise<{ sRGBHex: string }>
}

/** Lets the user take a colour from anywhere on the screen. */
export async function sampleScreenColor(
  onColor: (color: string) => void,
  onMissing: () => void,
): Promise<void> {
  try {
    const { EyeDropper } = window as { EyeDropper?: new () => ScreenSampler }
    if (!EyeDropper) {
      onMissing()
      return
    }
    // open() rejects when the user cancels; the catch turns that into undefined, so onColor isn't
    // called.
    const sample = await new EyeDropper().open().catch((reason: unknown) => console.info(reason))
    if (sample) onColor(sample.sRGBHex.toUpperCase())
  } catch (failure) {
    console.error('handleDrawColor', failure)
  }
}
