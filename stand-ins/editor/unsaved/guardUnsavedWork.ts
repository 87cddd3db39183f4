import { keepUnsavedWork } from './keepUnsavedWork.ts'
import { offerUnsavedWork } from './offerUnsavedWork.tsx'
import { answerOtherPages } from './otherPages.ts'

export function guardUnsavedWork(): void {
  answerOtherPages()
  keepUnsavedWork()
  offerUnsavedWork().catch(console.error)
}
