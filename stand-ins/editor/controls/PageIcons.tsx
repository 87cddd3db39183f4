import { IconSprite, type IconSymbol } from '#kit/IconSprite.tsx'
import { PlayerIconSprite } from '#kit/PlayerIconSprite.tsx'

/** The marks of this page, and those of the player that the editor's controls show, too. */
export const PageIcons = () => (
  <>
    <PlayerIconSprite />
    <IconSprite symbols={symbols} />
  </>
)

const GRID = '0 0 24 24'

const symbols: IconSymbol[] = [
  [
    'icon-page-pin',
    'M8 3h8a1 1 0 0 1 0 2h-.500l.600 5.500 2.500 2.700a1 1 0 0 1-.700 1.700H13V20a1 1 0 0 1-2 0v-5.100H6.100a1 1 0 0 1-.700-1.700l2.500-2.700L8.500 5H8a1 1 0 0 1 0-2z',
    GRID,
  ],
  [
    'icon-page-undo',
    'M9.2 4.3a1 1 0 0 1 0 1.4L6.9 8H14a6 6 0 0 1 0 12H9a1 1 0 0 1 0-2h5a4 4 0 0 0 0-8H6.9l2.3 2.3a1 1 0 0 1-1.4 1.4l-4-4a1 1 0 0 1 0-1.4l4-4a1 1 0 0 1 1.4 0z',
    GRID,
  ],
  [
    'icon-page-redo',
    'M14.8 4.3a1 1 0 0 0 0 1.4L17.1 8H10a6 6 0 0 0 0 12h5a1 1 0 0 0 0-2h-5a4 4 0 0 1 0-8h7.1l-2.3 2.3a1 1 0 0 0 1.4 1.4l4-4a1 1 0 0 0 0-1.4l-4-4a1 1 0 0 0-1.4 0z',
    GRID,
  ],
  [
    'icon-page-play',
    'M7 5.2v13.6c0 1 1 1.5 1.8 1l10.6-6.8a1.2 1.2 0 0 0 0-2L8.8 4.2C8 3.7 7 4.2 7 5.2z',
    GRID,
  ],
  ['icon-page-stop', 'M8 6h8a2 2 0 0 1 2 2v8a2 2 0 0 1-2 2H8a2 2 0 0 1-2-2V8a2 2 0 0 1 2-2z', GRID],
  [
    'icon-page-add',
    'M11 5a1 1 0 0 1 2 0v6h6a1 1 0 0 1 0 2h-6v6a1 1 0 0 1-2 0v-6H5a1 1 0 0 1 0-2h6z',
    GRID,
  ],
  [
    'icon-page-more',
    'M5 10a2 2 0 1 1 0 4 2 2 0 0 1 0-4zm7 0a2 2 0 1 1 0 4 2 2 0 0 1 0-4zm7 0a2 2 0 1 1 0 4 2 2 0 0 1 0-4z',
    GRID,
  ],
  [
    'icon-page-delete',
    'M9.5 3h5a1 1 0 0 1 1 1v1.5H20a1 1 0 0 1 0 2h-.9l-.8 11.7a2 2 0 0 1-2 1.8H7.7a2 2 0 0 1-2-1.8L4.900 7.500H4a1 1 0 0 1 0-2h4.500V4a1 1 0 0 1 1-1zM6.900 7.500l.8 11.500h8.600l.8-11.500z',
    GRID,
  ],
]
