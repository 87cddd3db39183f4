import { keepUnsavedWork } from './keepUnsavedWork.ts'
import { offerUnsavedWork } from './offerUnsavedWork.tsx'
import { answerOtherPages } from './otherPages.ts'

/** Once the page has opened its work: until then there is nothing to lose. */
export function guardUnsavedWork(): void {
  answerOtherPages()
  keepUnsavedWork()
  offerUnsavedWork().catch(console.error)
}
