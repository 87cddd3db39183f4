// Comments in every colour, open and closed, beside blocks and free.

const comment = (theme: string, place: string, text: string, attributes = 'pinned="true"') =>
  `<comment color_theme="${theme}" ${place} ${attributes}>${text}</comment>`
const beside = (left: number, top: number) => `relativeleft_="${left}" relativetop_="${top}"`
const wait = (content: string) => `<block type="wait">${content}</block>`

const stack = `<block type="start_on_click" x="300" y="60">
  ${comment('BLUE', beside(-250, 20), '从这里开始。')}
  <next><block type="repeat">
    ${comment('GREEN', beside(320, 20), 'Ten times,\nthen it stops.\nWho wants more\nchanges the number\nin the block.', 'pinned="true" h="172" w="214"')}
    <statement name="DO">${wait(comment('YELLOW', beside(210, 24), 'Slowly', 'pinned="false"'))}</statement>
    <next><block type="print">${comment('RED', beside(-90, 24), '', 'pinned="false"')}</block></next>
  </block></next>
</block>`

const value = `<block type="set_variable" x="300" y="400">
  ${comment('BLUE', beside(480, 24), 'Why?', 'pinned="false"')}
  <value name="VALUE"><block type="add">
    ${comment('RED', beside(0, 0), 'A sum', 'pinned="false"')}
    <value name="A"><block type="add">${comment('RED', beside(0, 0), 'A sum in the sum', 'pinned="false"')}</block></value>
  </block></value>
</block>`

export const commented = `<xml>${stack}${value}
  ${comment('YELLOW', 'x="900" y="120"', '', 'pinned="true"')}
  ${comment('RED', 'x="900" y="300"', 'A note of its own that is too long for one line.', 'pinned="true" w="300" h="160" auto_layout="false"')}
  ${comment('GREEN', 'x="900" y="40"', '', 'pinned="false"')}
</xml>`
