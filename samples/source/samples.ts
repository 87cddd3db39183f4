// What samples/*.json are made of: npm run samples writes them.
import { cat } from './cat/cat.ts'

export const works = { cat }
