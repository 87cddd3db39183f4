// All that dist/editor/editor.js exports. Stages and sounds answer at once, so they bring all their code
// along: a page that opens none imports editor.ts.
export * from './editor.ts'
export * from '#services/imageCodec/imageCodec.ts'
export { replaceStageEditorDrags } from '#player/widgets/canvas/stageEditorDrags.ts'
export { allMakers } from '#stage/components/allMakers.ts'
export { create_stage } from '#stage/components/createStage.ts'
export {
  onSoundNotice,
  SoundModule,
  SoundRecorder,
  soundSettings,
} from '#stage/sound/soundModule.ts'
