/** Whoever sits at this machine. */
export const user = { id: 1, nickname: '小创作者', avatar_url: '' }
