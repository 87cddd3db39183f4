const FILES = import.meta.glob<string>('./*.{mp3,wav,cur}', {
  eager: true,
  query: '?url&no-inline',
  import: 'default',
})

/** A file of the page's own media folder ("…/"), or without one the file that the library brings. */
export const get_media_address = (folder: string, name: string): string | undefined =>
  folder ? folder + name : FILES[`./${name}`]
