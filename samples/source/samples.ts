// What samples/*.json are made of: npm run samples writes them.
import { breathing } from './breathing.ts'
import { cat } from './cat/cat.ts'
import { quiz } from './quiz/quiz.ts'
import { teaShop } from './teaShop/teaShop.ts'
import { visitingCard } from './visitingCard/visitingCard.ts'
import { wheel } from './wheel/wheel.ts'

export const works = { cat, breathing, quiz, teaShop, visitingCard, wheel }
