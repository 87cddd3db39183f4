// What the open work uses of its author's data in the cloud. Nothing of it is looked after yet.
import type { WidgetRecord } from '#work/records.ts'

/** Frees the widgets whose data are gone, and gives them. */
export const checkDataSourceBindings = async (_showsDialog: boolean): Promise<WidgetRecord[]> => []

/** Tells the service what the work uses: co-editors may use it, too. */
export async function syncCloudReferences(_workId: string): Promise<void> {}

export function fetchBoundDictKeys(): void {}
export function fetchBoundTableColumns(): void {}
export function fetchBoundTableData(): void {}
