/** User 1 sits at this machine. Friends come as user 2, user 3 and so on. */
export const nicknameOf = (id: number | string): string =>
  Number(id) === 1 ? '小创作者' : `${id}号小伙伴`

/** The address names him only until a work opens: from then on this window knows. */
export function readUser() {
  const named = new URLSearchParams(location.search).get('user')
  if (named) sessionStorage.setItem('user', named)
  const id = Number(sessionStorage.getItem('user')) || 1
  return { id, nickname: nicknameOf(id), avatar_url: '' }
}
