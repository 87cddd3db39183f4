/** What of the blocks lies in the view: pixels, measured from the workspace's origin. */
export interface WorkspaceMetrics {
  contentLeft: number
  contentTop: number
  contentWidth: number
  contentHeight: number
  viewLeft: number
  viewTop: number
  viewWidth: number
  viewHeight: number
  absoluteTop: number
  absoluteLeft: number
}
