import { remove } from '#blocks/core/util/lists.ts'

import type { TreeNode } from './treeNode.ts'

/** A place in the tree of categories, with its elements on the page. */
export abstract class BaseNode {
  children_: TreeNode[] = []
  parent_: BaseNode | undefined
  name_: string
  selectable_ = true
  selected_ = false
  disabled_ = false
  expanded_ = true
  /** Holds the row and the children. */
  html_div: HTMLElement | undefined
  /** The row. */
  element_: HTMLElement | undefined
  children_container_: HTMLElement | undefined

  constructor(name = '') {
    this.name_ = name
  }

  get_name(): string {
    return this.name_
  }
  set_tree(parent: BaseNode | undefined): void {
    this.parent_ = parent
  }
  get_tree(): BaseNode | undefined {
    return this.parent_
  }
  get_element(): HTMLElement | undefined {
    return this.element_
  }
  get_children_container(): HTMLElement | undefined {
    return this.children_container_
  }
  dispose(): void {
    this.children_ = []
  }

  has_children(): boolean {
    return this.children_.length > 0
  }
  get_children(): TreeNode[] {
    return this.children_
  }
  /** Takes the child from where it was; nothing happens when that is here. */
  add_child_at(child: TreeNode, index: number): TreeNode | undefined {
    if (child.parent_ === this) return undefined
    child.parent_?.remove_child(child)
    const next = this.children_[index]
    this.children_.splice(index, 0, child)
    this.children_container_?.insertBefore(child.html_div, next?.html_div ?? null)
    child.set_tree(this)
    return child
  }
  add(child: TreeNode): TreeNode | undefined {
    return this.add_child_at(child, this.children_.length)
  }
  remove_child(child: TreeNode): TreeNode {
    if (child.parent_ !== this) throw new Error('Not our child.')
    child.dispose()
    return child
  }
  remove_child_at(index: number): TreeNode {
    const child = this.children_[index]
    if (!child) throw new Error(`No child at ${index}.`)
    return this.remove_child(child)
  }
  /** Gives the removed nodes, which can be added again. */
  remove_children(): TreeNode[] {
    return [...this.children_].map((child) => this.remove_child(child))
  }
  forget_child(child: TreeNode): void {
    remove(this.children_, child)
  }
  /** Of all nodes below this one. */
  find_node(test: (node: TreeNode) => boolean): TreeNode | undefined {
    for (const child of this.children_) {
      const found = test(child) ? child : child.find_node(test)
      if (found) return found
    }
    return undefined
  }

  is_selectable(): boolean {
    return this.selectable_
  }
  is_selected(): boolean {
    return this.selected_
  }
  select(): void {
    this.selected_ = true
  }
  unselect(): void {
    this.selected_ = false
  }
  set_disabled(on: boolean): void {
    this.disabled_ = on
  }
  is_disabled(): boolean {
    return this.disabled_
  }
  set_expanded(on: boolean): void {
    if (on === this.expanded_) return
    this.expanded_ = on
    this.html_div?.classList.toggle('tamberTreeExpanded', on)
    if (this.children_container_) this.children_container_.style.display = on ? '' : 'none'
  }
  is_expanded(): boolean {
    return this.expanded_
  }
}
