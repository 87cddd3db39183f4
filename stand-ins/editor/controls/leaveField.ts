/** Fields beside the phone take what was typed when one leaves them. Call it before a press takes them away. */
export const leaveField = (): void =>
  document.querySelector<HTMLInputElement>('.stage input:focus')?.blur()
