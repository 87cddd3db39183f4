interface ProjectWithVariables {
  screens: Record<string, { objectVariables?: unknown[] }>
  globalObjectList?: unknown[]
}

/** Projects from before there were dictionaries have no lists for them. */
export function ensureObjectVariables(project: ProjectWithVariables): void {
  for (const screen of Object.values(project.screens)) screen.objectVariables ??= []
  project.globalObjectList ??= []
}
