import '#player/player.css'
import type { Comparison } from './comparison.ts'

declare global {
  interface Window {
    comparisons: Comparison[]
  }
}

const files = import.meta.glob<Record<string, Comparison>>('./comparisons/*', { eager: true })
window.comparisons = Object.values(files).flatMap((file) => Object.values(file))
