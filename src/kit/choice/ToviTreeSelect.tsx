/*
 * Draws a selector with a list of nodes under it, where groups nest to any depth. All items reach
 * the same root through one context, however deep they are: a click goes from the item to the
 * root's select, which stores the value, closes the list and calls onSelect. Each group keeps for
 * itself whether it is expanded.
 */
import {
  createContext,
  useContext,
  useLayoutEffect,
  useRef,
  useState,
  type CSSProperties,
  type FocusEvent,
  type ReactNode,
} from 'react'

import { classNames } from '../classNames.ts'
import { IconFont } from '../IconFont.tsx'
import { useFollowedState } from '../useFollowedState.ts'
import { useShownInSight } from '../useShownInSight.ts'
import type { ChoiceValue } from './choiceValue.ts'

import './choices.css'
import './treeSelect.css'

interface ToviTreeSelectProps<Value> {
  value?: Value
  defaultValue?: Value
  onSelect?: (value: Value) => void
  /** Makes the list's opening controlled. */
  open?: boolean
  onBlur?: (event: FocusEvent) => void
  className?: string
  style?: CSSProperties
  children?: ReactNode
}

interface Tree {
  selectedValue?: ChoiceValue
  onSelect: (value?: ChoiceValue) => void
}

/**
 * An item outside a ToviTreeSelect finds nothing selected, and its clicks go nowhere.
 */
const TreeContext = createContext<Tree>({ onSelect: () => {} })

/** A list that drops down, with groups that open under the pointer. */
export function ToviTreeSelect<Value extends ChoiceValue>({
  value,
  defaultValue,
  onSelect,
  open,
  onBlur,
  className,
  style,
  children,
}: ToviTreeSelectProps<Value>) {
  // The selector shows this value itself, not the title or content of the chosen node.
  const [selectedValue, setSelectedValue] = useFollowedState(value, value ?? defaultValue)
  const [isOwnOpen, setOwnOpen] = useState(false)
  // A given open wins, false included. setOwnOpen then changes nothing on the screen, and the
  // parent has to close the list, for example from onSelect or onBlur.
  const isOpen = open ?? isOwnOpen
  const list = useRef<HTMLDivElement>(null)
  useShownInSight(list, isOpen)

  const select = (chosen?: ChoiceValue) => {
    setSelectedValue(chosen as Value)
    setOwnOpen(false)
    onSelect?.(chosen as Value)
  }
  // Nothing inside may take the focus, or the list would close before the click arrives.
  return (
    <div
      className={classNames(className, 'tovi-tree-select')}
      style={style}
      tabIndex={-1}
      onBlur={(event) => {
        // React's blur event bubbles, so this also runs when something inside loses the focus. The
        // tabIndex of -1 lets a click focus the root, without which there would be no blur to
        // close the list.
        setOwnOpen(false)
        onBlur?.(event)
      }}
    >
      <div
        className={classNames('tovi-tree-selector', isOpen && 'active')}
        onClick={() => setOwnOpen(!isOpen)}
      >
        <span className="tovi-tree-select-label">{selectedValue}</span>
        <span className={classNames('tovi-tree-select-arrow', isOpen && 'active')}>
          <IconFont type="icon-up" />
        </span>
      </div>
      <div ref={list} className={classNames('tovi-tree-select-list', !isOpen && 'hide')}>
        <TreeContext.Provider value={{ selectedValue, onSelect: select }}>
          {children}
        </TreeContext.Provider>
      </div>
    </div>
  )
}

interface ToviTreeNodeProps {
  title?: ReactNode
  value?: ChoiceValue
  /** Shown in the place of the title. */
  content?: ReactNode
  disabled?: boolean
  className?: string
  children?: ReactNode
}

/** A group when it has children, else something to choose. */
export const ToviTreeNode = (props: ToviTreeNodeProps) => (
  <div className={classNames(props.className, 'tovi-tree-node')}>
    {props.children ? <ToviTreeGroup {...props} /> : <ToviTreeItem {...props} />}
  </div>
)

function ToviTreeGroup({ title, disabled, children }: ToviTreeNodeProps) {
  const [isExpanded, setExpanded] = useState(false)
  const [isInside, setInside] = useState(false)
  const main = useRef<HTMLDivElement>(null)
  // Measures the opened part before it is painted and marks it when it passes the right edge of
  // the page: right 1300 with a clientWidth of 1280 sets isInside. Closing sets it back to false,
  // so the next opening is measured without the 'inside' class.
  useLayoutEffect(() => {
    const { right } = main.current!.getBoundingClientRect()
    setInside(isExpanded && right > document.documentElement.clientWidth)
  }, [isExpanded])
  // A disabled group stays closed under the pointer, which keeps its children out of reach.
  // Leaving closes the group in either case.
  return (
    <div onMouseEnter={() => setExpanded(!disabled)} onMouseLeave={() => setExpanded(false)}>
      <div className={classNames('tovi-tree-group-header', disabled && 'disabled')}>
        {title}
        <span className="tovi-tree-node-arrows">
          <IconFont type="icon-right" />
        </span>
      </div>
      <div
        ref={main}
        className={classNames('tovi-tree-group-main', !isExpanded && 'hide', isInside && 'inside')}
      >
        {children}
      </div>
    </div>
  )
}

function ToviTreeItem({ title, value, content, disabled }: ToviTreeNodeProps) {
  const tree = useContext(TreeContext)
  // Without the first test, items that have no value would look selected while nothing is chosen.
  const isSelected = value !== undefined && value === tree.selectedValue
  const classes = classNames(
    'tovi-tree-node-item',
    isSelected && 'selected',
    disabled && 'disabled',
  )
  // A div has no disabled state of its own, so the click must be held back here; the class alone
  // wouldn't stop it.
  return (
    <div className={classes} onClick={() => !disabled && tree.onSelect(value)}>
      {content ?? title}
    </div>
  )
}
