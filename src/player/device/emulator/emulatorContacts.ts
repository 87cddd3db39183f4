export interface EmulatorContact {
  /** The address of a picture. */
  avatar: string
  name: string
  number: string
}

/** Faces drawn here, so that the list needs no network. Programs may upload them: that takes Base64. */
const avatar = (background: string, hair: string, hairShape: string) =>
  `data:image/svg+xml;base64,${btoa(`
<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96">
  <path fill="${background}" d="M0 0h96v96H0z"/>
  <path fill="#fff" fill-opacity=".85" d="M14 96c2-20 16-29 34-29s32 9 34 29z"/>
  <path fill="#f2c9a8" d="M41 58h14v14a7 7 0 0 1-14 0z"/>
  <circle cx="48" cy="44" r="18" fill="#fbdcc0"/>
  <path fill="${hair}" d="${hairShape}"/>
  <path fill="none" stroke="#5b4136" stroke-width="2.4" stroke-linecap="round"
    d="M41 45v1M55 45v1M43 52q5 4 10 0"/>
</svg>`)}`

const SHORT_HAIR = 'M29 43c-2-15 7-22 19-22s21 7 19 22c-4-3-6-7-7-11-8 3-18 3-24 0-1 4-3 8-7 11z'
const LONG_HAIR =
  'M27 66c-4-30 3-45 21-45s25 15 21 45h-7c5-12 4-22 0-30-8 2-18 1-23-3-7 8-9 20-5 33z'

export const emulatorSampleContacts: EmulatorContact[] = [
  { avatar: avatar('#ffcf8f', '#4a3429', SHORT_HAIR), name: '小明', number: '123 4567 8901' },
  { avatar: avatar('#f7b3b8', '#33292b', LONG_HAIR), name: '小雨', number: '123 4567 8902' },
  { avatar: avatar('#a9d8c4', '#7a4b2a', SHORT_HAIR), name: '阿杰', number: '123 4567 8903' },
  { avatar: avatar('#b9c3f2', '#2e2a3d', LONG_HAIR), name: '林老师', number: '123 4567 8904' },
  { avatar: avatar('#cfd6dc', '#c9c9ce', SHORT_HAIR), name: '外公', number: '123 4567 8905' },
]
