/** When this resolves, pictures of the same source that began to load earlier have failed, too. */
export async function failToLoad(source: string): Promise<void> {
  // Two pictures that load side by side fail in any order.
  for (let count = 0; count < 2; count++) {
    await new Promise((done) => Object.assign(new Image(), { onerror: done, src: source }))
  }
}
