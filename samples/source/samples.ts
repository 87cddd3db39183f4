// What samples/*.json are made of: npm run samples writes them.
import { bee } from './bee/bee.ts'
import { breathing } from './breathing.ts'
import { calculator } from './calculator.ts'
import { campfire } from './campfire/campfire.ts'
import { cat } from './cat/cat.ts'
import { classmates } from './classmates/classmates.ts'
import { guestBook } from './guestBook/guestBook.ts'
import { kaleidoscope } from './kaleidoscope/kaleidoscope.ts'
import { littleFish } from './littleFish/littleFish.ts'
import { phoneBook } from './phoneBook/phoneBook.ts'
import { photoDiary } from './photoDiary/photoDiary.ts'
import { quiz } from './quiz/quiz.ts'
import { savedProject } from './savedProject.ts'
import { settings } from './settings.ts'
import { teaShop } from './teaShop/teaShop.ts'
import { todo } from './todo/todo.ts'
import { visitingCard } from './visitingCard/visitingCard.ts'
import { wheel } from './wheel/wheel.ts'

/**
 * The import's name is also the key here, so a new sample needs both an import and an entry. The
 * quiz, for one, is packed as its module loads, so what stands here is the finished work and not a
 * function to call. Breathing and wheel are handed to savedProject below as well, and a change to
 * either reaches both objects.
 */
export const works = {
  bee,
  breathing,
  calculator,
  campfire,
  cat,
  classmates,
  guestBook,
  kaleidoscope,
  littleFish,
  phoneBook,
  photoDiary,
  quiz,
  settings,
  teaShop,
  todo,
  visitingCard,
  wheel,
}

/** What the editor opens, of works that are made of blocks. */
export const projects = {
  breathing: savedProject('深呼吸', breathing),
  wheel: savedProject('今天吃什么', wheel),
}
