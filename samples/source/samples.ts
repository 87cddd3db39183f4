// What samples/*.json are made of: npm run samples writes them.
import { breathing } from './breathing.ts'
import { calculator } from './calculator.ts'
import { cat } from './cat/cat.ts'
import { quiz } from './quiz/quiz.ts'
import { settings } from './settings.ts'
import { teaShop } from './teaShop/teaShop.ts'
import { visitingCard } from './visitingCard/visitingCard.ts'
import { wheel } from './wheel/wheel.ts'

export const works = {
  breathing,
  calculator,
  cat,
  quiz,
  settings,
  teaShop,
  visitingCard,
  wheel,
}
