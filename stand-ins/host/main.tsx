import { createRoot } from 'react-dom/client'

import { isPhone } from '../isPhone.ts'
import { HostPage } from './HostPage.tsx'

// After the styles that it adapts.
import './host.css'

if (isPhone()) {
  // There the app fills the page, and no finger makes it small again once an iPhone has enlarged it for a field.
  const viewport = document.querySelector<HTMLMetaElement>('meta[name=viewport]')!
  viewport.content += ', maximum-scale=1'
}
const host = document.getElementById('host')
if (!host) throw new Error('the page has no element "host"')
void fetch('/own-works')
  .then((response) => response.json())
  .then((ownWorks: string[]) => createRoot(host).render(<HostPage ownWorks={ownWorks} />))
