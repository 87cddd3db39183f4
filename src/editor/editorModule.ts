// All that dist/editor/editor.js exports. Stages and sounds answer at once, and so does what makes programs:
// they bring all their code along. Our page, which can wait, imports editor.ts.
import { takeProgramRules } from './blocklang/checks/generatedCode.ts'
import { lintGeneratedCode } from './blocklang/checks/programRules.ts'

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

takeProgramRules(lintGeneratedCode)
