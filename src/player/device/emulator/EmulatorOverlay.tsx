import { lazy, Suspense } from 'react'

import { isNativeShell } from '#base/platform.ts'
import { AfterFirstPaint } from '#kit/AfterFirstPaint.tsx'

/** The phone's own pages, for where there is no phone. The shell never shows nor loads them. */
export const EmulatorOverlay = () => (
  <>
    {!isNativeShell() && (
      <AfterFirstPaint>
        <Suspense>
          <EmulatorPages />
        </Suspense>
      </AfterFirstPaint>
    )}
    <EmulatorScreenMask />
  </>
)

const EmulatorPages = lazy(async () => {
  try {
    const pages = await import('./EmulatorPages.tsx')
    return { default: pages.EmulatorPages }
  } catch (failure) {
    // The work itself runs without them.
    console.error('emulator pages error', failure)
    return { default: () => null }
  }
})

/** Dimmed by `brightness.setBrightness`. */
const EmulatorScreenMask = () => <div id="toviScreenMask" />
