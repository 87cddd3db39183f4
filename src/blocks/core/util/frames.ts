/** Over an iframe the page hears neither moves nor releases, unless this holds. Gives what ends it. */
export function shield_frames(): () => void {
  const shield = document.createElement('style')
  shield.textContent = 'iframe { pointer-events: none !important; }'
  document.head.append(shield)
  return () => shield.remove()
}
