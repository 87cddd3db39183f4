import { clock } from './clock.ts'
import { pages } from './pages.ts'

/** All services that stand in for the maker's. */
export const services = [clock, pages]
