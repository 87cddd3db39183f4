// What libraries call and the oldest web views lack. Ours is an error of the type checker instead.
import { hasOwn } from './values.ts'

if (!Reflect.has(Object, 'hasOwn')) Object.defineProperty(Object, 'hasOwn', { value: hasOwn })
