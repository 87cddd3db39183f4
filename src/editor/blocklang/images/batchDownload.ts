// For whoever writes about the blocks: saves pictures of all that the open category offers.
import { delay } from '#base/timing.ts'

import { getEditorWorkspace } from '../workspaces/editorWorkspace.ts'
import { downloadBlockImage } from './exportBlockImage.ts'

/** In the page's address, in any letter case. */
const BATCH_IMAGE_QUERY_MARKER = 'batchDownloadBlockImage=1'

const PAUSE_MS = 200

async function downloadFlyoutBlockImages(): Promise<void> {
  const blocks = getEditorWorkspace()?.get_flyout()?.get_workspace().get_top_blocks() ?? []
  for (const block of blocks) {
    await downloadBlockImage(block, block.svg_group)
    await delay(PAUSE_MS)
  }
}

/** After this, a click on the page's logo begins the download. */
export function armBatchDownload(): void {
  if (!location.href.toLowerCase().includes(BATCH_IMAGE_QUERY_MARKER.toLowerCase())) return
  const arm = () =>
    document.getElementById('logo')?.addEventListener('click', () => {
      downloadFlyoutBlockImages().catch(console.error)
    })
  if (document.readyState === 'complete') arm()
  else window.addEventListener('load', arm)
}
