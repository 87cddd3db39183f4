import { clock } from './clock.ts'
import { pages } from './pages.ts'
import { pictures } from './pictures.ts'
import { speech } from './speech.ts'
import { uploads } from './uploads.ts'

/** All services that stand in for the maker's. */
export const services = [clock, pages, pictures, speech, uploads]
