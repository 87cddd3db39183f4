import { getWindowStorage } from './windowStorage.ts'

/** User 1 sits at this machine. Each window that opens an invitation is a friend, with a number of its own. */
export const nicknameOf = (id: number | string): string =>
  Number(id) === 1 ? '小创作者' : `${id}号小伙伴`

/** The address names him only until a work opens: from then on this window knows. */
export function readUser() {
  const named = new URLSearchParams(location.search).get('user')
  const known = Number(getWindowStorage().getItem('user'))
  const id = Number(named) || known || (named ? chooseNumber() : 1)
  if (named) getWindowStorage().setItem('user', String(id))
  return { id, nickname: nicknameOf(id), avatar_url: '' }
}

const chooseNumber = () => 2 + Math.floor(Math.random() * 998)
