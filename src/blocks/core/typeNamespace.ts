// What applications get as `I`.
export * from './enumerations.ts'
export * from './workspaceJson.ts'
