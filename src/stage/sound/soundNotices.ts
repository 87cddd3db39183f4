// What the user should know about sounds and microphone. It is shown by whoever uses this module.

interface SoundNotice {
  type: 'notice' | 'error'
  content: string
}

let show: ((notice: SoundNotice) => void) | undefined

/** Until somebody shows them, notices are dropped. */
export function onSoundNotice(shown: ((notice: SoundNotice) => void) | undefined): void {
  show = shown
}

/** A key without a text is shown as it is. */
export function raiseSoundNotice(type: SoundNotice['type'], key: string): void {
  show?.({ type, content: texts.get(key) ?? key })
}

const texts = new Map([
  ['sound_player/ios_webm_error', '该设备暂时不支持播放录音音频'],
  ['sound_player/block_no_network', '无网络连接，作品中一些积木无法正常运行'],
  ['voice_detection/not_found_error', '无录音设备，无法进行侦测'],
  ['voice_detection/pc_permission_error', '未开启声音侦测权限，快去设置吧'],
  ['voice_detection/no_supported_error', '你的浏览器不支持录音，建议下载最新的谷歌浏览器'],
  ['voice_detection/ios_wechat_error', '微信端暂不支持声音侦测功能，可以在safari浏览器中运行作品'],
  ['voice_detection/ios_permission_error', '未获取到录音权限'],
  ['voice_detection/ios_version_error', '系统版本太低，无法使用声音侦测'],
  ['voice_detection/android_permission_error', '未获取到录音权限，建议用微信扫一扫打开'],
  ['record_error/pc_browser_not_support', '你的浏览器不支持录音，建议下载最新的谷歌浏览器'],
  ['record_error/device_error', '你的电脑没有录音设备，无法录音'],
  ['record_error/pc_permission_error', '需要开启浏览器录音设备'],
  ['record_error/pc_other_case', '你的浏览器不支持录音'],
  ['record_error/ios_permission_error', '未获得录音权限'],
  ['record_error/ios_other_case', '你的设备不支持录音'],
  ['record_error/android_permission_error', '未获取到录音权限，建议用微信扫一扫打开'],
  ['record_error/android_other_case', '你的设备不支持录音'],
  ['say/not_support', '该浏览器不支持说此类语言'],
])
