// All that the page around the editor gets from us: dist/editor/editor.js exports the same names.
export { registerBlockLanguage } from './registerBlockLanguage.ts'
export { startBlockEditor } from './startBlockEditor.ts'
export { startEditor } from './startEditor.ts'
export * from './blocklang/workspaces/workspaceManager.ts'
export * from './store/editorStore.ts'
export * from './store/selectors.ts'
export * from '#blocks/tamber.ts'
export * from '#work/editorWidgetMap.ts'
