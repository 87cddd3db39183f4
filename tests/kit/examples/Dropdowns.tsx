/*
 * Shows a dropdown menu, two popovers and a tree select. The menu puts the chosen value into
 * state, which becomes the text of the dropdown; the popovers and the tree keep their own state.
 * The second popover is disabled and should not open. In the tree the groups have only a title,
 * while the leaves also have a value, and both a group and a leaf are shown disabled.
 */
import { useState } from 'react'

import { ToviDropdown } from '#kit/choice/ToviDropdown.tsx'
import { ToviMenu, ToviMenuItem } from '#kit/choice/ToviMenu.tsx'
import { ToviTreeNode, ToviTreeSelect } from '#kit/choice/ToviTreeSelect.tsx'
import { ToviButton } from '#kit/surfaces/ToviButton.tsx'
import { ToviPopover } from '#kit/surfaces/ToviPopover.tsx'

export function Dropdowns() {
  // Holds the value of an item and not its label: a press on 新建作品 shows 新建.
  const [action, setAction] = useState('文件')
  return (
    <>
      <div className="example-row">
        <ToviDropdown
          overlay={
            <ToviMenu<string> onClick={setAction}>
              <ToviMenuItem value="新建">新建作品</ToviMenuItem>
              <ToviMenuItem value="打开">打开本地文件</ToviMenuItem>
              <ToviMenuItem value="另存为">另存为…</ToviMenuItem>
            </ToviMenu>
          }
        >
          {action}
        </ToviDropdown>
        <ToviPopover content="这里可以放任何内容。">
          <ToviButton>说明</ToviButton>
        </ToviPopover>
        <ToviPopover disabled content="打不开">
          <ToviButton>不可用</ToviButton>
        </ToviPopover>
      </div>
      <div className="example-row">
        <ToviTreeSelect defaultValue="猫" style={{ width: 160 }}>
          <ToviTreeNode title="动物">
            <ToviTreeNode title="猫" value="猫" />
            <ToviTreeNode title="狗" value="狗" />
            <ToviTreeNode title="鸟">
              <ToviTreeNode title="麻雀" value="麻雀" />
              <ToviTreeNode title="鹦鹉" value="鹦鹉" />
            </ToviTreeNode>
          </ToviTreeNode>
          <ToviTreeNode title="植物" disabled>
            <ToviTreeNode title="向日葵" value="向日葵" />
          </ToviTreeNode>
          <ToviTreeNode title="石头" value="石头" />
          <ToviTreeNode title="云" value="云" disabled />
        </ToviTreeSelect>
      </div>
    </>
  )
}
