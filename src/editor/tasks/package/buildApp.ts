// Phone apps are made of works by the service. Here one asks for them and follows how far they are.
import { trackEvent } from '#base/analytics.ts'
import { readStoredText } from '#base/storage.ts'
import { delay } from '#base/timing.ts'
import { projectOpenings } from '#editor/project/projectTurns.ts'
import {
  setPackageInfo,
  setPackageProgressDialogVisible,
  setPackageProjectProgress,
  setPackageProjectProgressVisible,
  setPackageQrcodeDialogVisible,
  setPackagingProject,
  showCloudDbPublishDialog,
} from '#editor/store/actions/creators.ts'
import type { PackageInfo } from '#editor/store/actions/projectActions.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import {
  getApkInfo,
  getAppBuildProgress,
  getLatestApkInfo,
  stopAppBuild,
} from '#editor/tasks/backend/appBuilds.ts'
import { getCloudDbWidgets } from '#work/editorWidgetMap.ts'

export const FAILED = -1
const CANCELLED = -2
const DONE = 100
const POLLING_INTERVAL_MS = 1000

const getProject = () => editorStore.getState().project

export async function getPackageInfoTask(): Promise<void> {
  const { id, title } = getProject()
  const isProjectGone = projectOpenings.follow()
  const last = await getLatestApkInfo(id)
  if (isProjectGone()) return
  const info: Partial<PackageInfo> = last?.pack_label
    ? {
        apkIcon: last.apk_icon,
        apkName: last.apk_name,
        packLabel: last.pack_label,
        apkSplash: last.app_splash || '',
      }
    : { apkName: title }
  dispatchEditorAction(setPackageInfo(info))
  explainCloudDatabases('pack', () => dispatchEditorAction(setPackageProgressDialogVisible(true)))
}

/** Before others get the work, until the user has read enough of it. */
export function explainCloudDatabases(type: 'pack' | 'share', goOn: () => void): void {
  const isKnown = readStoredText('cloudDBPublishGuide') === 'true'
  if (isKnown || !getCloudDbWidgets().length) goOn()
  else dispatchEditorAction(showCloudDbPublishDialog(true, type, goOn))
}

/** Follows the build that was started last, to its end. */
export async function updateProjectPackageProgressTask(): Promise<void> {
  const label = getProject().packageTaskLabel
  dispatchEditorAction(setPackagingProject(true))
  dispatchEditorAction(setPackageProgressDialogVisible(false))
  dispatchEditorAction(setPackageProjectProgress(0))
  if (!label) return
  // The project that is open by now may have a build of its own, or none.
  const isCurrent = () => getProject().packageTaskLabel === label
  const isRunning = () => {
    const { packageProgress } = getProject()
    return isCurrent() && packageProgress >= 0 && packageProgress < DONE
  }
  try {
    while (isRunning()) {
      const { progress } = await getAppBuildProgress(label)
      // If the build was ended meanwhile, that counts.
      if (!isRunning()) break
      dispatchEditorAction(setPackageProjectProgress(progress))
      await delay(POLLING_INTERVAL_MS)
    }
    if (isCurrent()) await endBuild(label)
  } catch (error) {
    if (!isCurrent()) return
    dispatchEditorAction(setPackageProjectProgress(FAILED))
    dispatchEditorAction(setPackagingProject(false))
    console.error(error)
    reportWorkPack((error as Error).message)
  }
}

async function endBuild(label: string): Promise<void> {
  const { packageProgress } = getProject()
  if (packageProgress === FAILED || packageProgress === CANCELLED) {
    dispatchEditorAction(setPackagingProject(false))
    reportWorkPack(packageProgress === FAILED ? '-1' : '取消打包')
  }
  if (packageProgress !== DONE) return
  const { url, version } = await getApkInfo(label)
  dispatchEditorAction(setPackagingProject(false, url))
  dispatchEditorAction(setPackageInfo({ version }))
  dispatchEditorAction(setPackageQrcodeDialogVisible(true))
  dispatchEditorAction(setPackageProjectProgressVisible(false))
  reportWorkPack()
}

export async function cancelPackageTask(): Promise<void> {
  const { id: workId, packageTaskLabel, packageInfo } = getProject()
  await stopAppBuild(packageTaskLabel ?? '')
  dispatchEditorAction(setPackageProjectProgressVisible(false))
  trackEvent('CancelWorkPack', { workId, apkName: packageInfo.apkName })
}

export function reportWorkPack(failReason = ''): void {
  const { id: workId, projectSource, packageInfo, kzbUrl } = getProject()
  const { tag: sourceTag, id: sourceId } = projectSource
  const { apkName, apkSplash, packLabel } = packageInfo
  trackEvent('WorkPack', {
    workId,
    sourceTag,
    sourceId,
    launchScreenId: /splash0(\d)\.png/.exec(apkSplash)?.[1] ?? '0',
    apkName,
    isSuccess: !failReason,
    failReason,
    kzbUrl: failReason && kzbUrl,
    packLabel: failReason && packLabel,
  })
}
