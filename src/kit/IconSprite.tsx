/*
 * Turns tuples of id, path and optional view box into svg symbols, inside an svg without size that
 * is taken out of the layout.
 */
import { DEFAULT_VIEW_BOX } from './iconPaths.ts'

/**
 * The id is both React key and element id, so it has to be unique on the page.
 */
export type IconSymbol = [id: string, path: string, viewBox?: string]

/** Holds symbols for IconFont, and shows nothing itself. */
export const IconSprite = ({ symbols }: { symbols: IconSymbol[] }) => (
  <svg width="0" height="0" style={{ position: 'absolute' }} aria-hidden="true">
    {symbols.map(([id, path, viewBox = DEFAULT_VIEW_BOX]) => (
      <symbol key={id} id={id} viewBox={viewBox}>
        <path d={path} />
      </symbol>
    ))}
  </svg>
)
