// All that dist/editor/editor.js exports. Makers of stages answer at once, so they bring the whole stage
// along: a page that opens none imports editor.ts.
export * from './editor.ts'
export { replaceStageEditorDrags } from '#player/widgets/canvas/stageEditorDrags.ts'
export { allMakers } from '#stage/components/allMakers.ts'
export { create_stage } from '#stage/components/createStage.ts'
