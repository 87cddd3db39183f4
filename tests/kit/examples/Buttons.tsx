/*
 * Shows buttons by type, shape, danger and icon in three rows. All but one do nothing when
 * pressed; the upload button hands the chosen files to the state, and their names appear beside
 * it.
 */
import { useState } from 'react'

import { ToviButton } from '#kit/surfaces/ToviButton.tsx'
import { ToviUploadButton } from '#kit/surfaces/ToviUploadButton.tsx'

export function Buttons() {
  // Each choice replaces the one before: `a.png、b.jpg` gives way to the names chosen next, and
  // nothing is added up.
  const [files, setFiles] = useState<File[]>([])
  return (
    <>
      <div className="example-row">
        <ToviButton type="primary">保存</ToviButton>
        <ToviButton>预览</ToviButton>
        <ToviButton type="light">取消</ToviButton>
        <ToviButton type="primary" disabled>
          发布
        </ToviButton>
      </div>
      <div className="example-row">
        <ToviButton type="primary" danger>
          删除
        </ToviButton>
        <ToviButton danger>清空</ToviButton>
        <ToviButton icon="icon-picker-color">吸色</ToviButton>
        <ToviButton icon="icon-close" />
      </div>
      <div className="example-row">
        <ToviButton type="primary" shape="square">
          确定
        </ToviButton>
        <ToviButton shape="square">编辑</ToviButton>
        <ToviUploadButton multiple accept="image/*" tooltip="支持 PNG 和 JPG" onChange={setFiles}>
          <ToviButton shape="square">导入图片</ToviButton>
        </ToviUploadButton>
        {files.map(({ name }) => name).join('、')}
      </div>
    </>
  )
}
