/** How the stage's components write. Families are tried in the order of the list. */
export const ACTOR_BUBBLE_TEXT_STYLE = {
  fontFamily: ['PingFangSC-Medium', 'Microsoft YaHei', 'sans-serif'],
  fontSize: 26,
  fill: '#666666',
  wordWrap: true,
  wordWrapWidth: 208,
  breakWords: true,
  lineHeight: 36,
}
