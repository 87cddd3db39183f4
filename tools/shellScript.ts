import { build, type Rolldown } from 'vite'

/** The stand-in for the phone's shell as one classic script. */
export async function shellScript(): Promise<string> {
  const [result] = (await build({
    configFile: false,
    logLevel: 'error',
    build: {
      write: false,
      lib: { entry: 'stand-ins/shell/shell.ts', formats: ['iife'], name: 'shell' },
    },
  })) as Rolldown.RolldownOutput[]
  return result!.output[0].code
}
