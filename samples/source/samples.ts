// What samples/*.json are made of: npm run samples writes them.
import { breathing } from './breathing.ts'
import { cat } from './cat/cat.ts'

export const works = { cat, breathing }
