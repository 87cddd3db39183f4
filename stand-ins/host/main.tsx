import { createRoot } from 'react-dom/client'

import { HostPage } from './HostPage.tsx'

// After the styles that it adapts.
import './host.css'

const host = document.getElementById('host')
if (!host) throw new Error('the page has no element "host"')
void fetch('/own-works')
  .then((response) => response.json())
  .then((ownWorks: string[]) => createRoot(host).render(<HostPage ownWorks={ownWorks} />))
