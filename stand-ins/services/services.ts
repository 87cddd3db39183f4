import { clock } from './clock.ts'

/** All services that stand in for the maker's. */
export const services = [clock]
