import { addWidgetView } from '../widgetViews.ts'
import { WebPageView } from './WebPageView.tsx'

export const startWebViewPart = (): void => addWidgetView('WEB_VIEW_WIDGET', WebPageView)
