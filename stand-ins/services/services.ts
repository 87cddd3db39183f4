import { appBuilds } from './appBuilds.ts'
import { cdn } from './cdn.ts'
import { clock } from './clock.ts'
import { cloudDictionaries } from './cloudDictionaries.ts'
import { cloudTables } from './cloudTables.ts'
import { coediting } from './coediting.ts'
import { courses } from './courses.ts'
import { pages } from './pages.ts'
import { pictures } from './pictures.ts'
import { rooms } from './rooms.ts'
import { speech } from './speech.ts'
import { uploads } from './uploads.ts'
import { userWidgets } from './userWidgets.ts'
import { works } from './works.ts'

/** All services that stand in for the maker's. */
export const services = [
  appBuilds,
  cdn,
  clock,
  cloudDictionaries,
  cloudTables,
  coediting,
  courses,
  pages,
  pictures,
  rooms,
  speech,
  uploads,
  userWidgets,
  works,
]
