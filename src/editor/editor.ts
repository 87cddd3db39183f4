// The editor for the page around it, without the makers of stages: those are in editorModule.ts.
export { registerBlockLanguage } from './registerBlockLanguage.ts'
export { startBlockEditor } from './startBlockEditor.ts'
export { startEditor } from './startEditor.ts'
export { importExtensionWidgetFile } from './blocklang/extensionImport.ts'
export { exportBlockImage } from './blocklang/images/exportBlockImage.ts'
export * from './blocklang/toolbox/toolboxManager.ts'
export * from './blocklang/workspaces/workspaceManager.ts'
export { renderEditorWidget } from './onScreen/renderEditorWidget.tsx'
export { WidgetTextEditor } from './onScreen/WidgetTextEditor.tsx'
export * from './store/editorStore.ts'
export * from './store/selectors.ts'
export { courseVideoLoader } from './tasks/courseVideo/courseVideoLoader.tsx'
export { getImageFileMap } from './store/widgets/imageFiles.ts'
export { isSavedProjectId } from './project/isSavedProjectId.ts'
export { loadWork } from './tasks/backend/works.ts'
export {
  onSoundNotice,
  SoundModule,
  SoundRecorder,
  soundSettings,
} from '#stage/sound/soundModule.ts'
export { CdnUploader } from '#services/cdnUploader/cdnUploader.ts'
export * from '#services/imageCodec/imageCodec.ts'
export { formatIntlMessage } from '#base/messages.ts'
export * from '#blocks/tamber.ts'
export * from '#work/componentRegistry.ts'
export * from '#work/editorWidgetMap.ts'
export { getWidgetDisplayTitle } from '#work/widgetDisplayTitle.ts'
export { translateWidgetText } from '#work/widgetTypeMessages.ts'
export { getWidgetTypeEntry } from '#work/widgetTypeRegistry.ts'
