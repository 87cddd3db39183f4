import { Component, type ReactNode } from 'react'

import { reportFailure } from '#base/reportFailure.ts'

interface Props {
  /** The record that is drawn: a new one gets a new chance. */
  drawn: unknown
  onFailure?: (failure: unknown) => void
  children: ReactNode
}

interface State {
  failed?: unknown
}

/** Keeps a widget that fails while drawing from taking the whole page with it. */
export class WidgetBoundary extends Component<Props, State> {
  override state: State = {}
  toldFailure = ''

  static getDerivedStateFromError = (): State => ({ failed: null })

  static getDerivedStateFromProps({ drawn }: Props, { failed }: State): State | null {
    if (failed === undefined) return null
    // Null marks a failure of just now.
    return failed === null ? { failed: drawn } : failed === drawn ? null : { failed: undefined }
  }

  override componentDidCatch(error: unknown): void {
    // A widget that is drawn anew each frame may fail each time.
    if (this.toldFailure === String(error)) return
    this.toldFailure = String(error)
    reportFailure(error)
    this.props.onFailure?.(error)
  }

  override render(): ReactNode {
    return this.state.failed === undefined ? this.props.children : null
  }
}
