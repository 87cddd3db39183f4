/** Once it is over, the pictures of that source that the page has met before have failed, too. */
export async function failToLoad(source: string): Promise<void> {
  // Two that load side by side fail in any order.
  for (let count = 0; count < 2; count++) {
    await new Promise((done) => Object.assign(new Image(), { onerror: done, src: source }))
  }
}
