import { createRoot } from 'react-dom/client'

import { HostPage } from './HostPage.tsx'

const host = document.getElementById('host')
if (!host) throw new Error('the page has no element "host"')
createRoot(host).render(<HostPage />)
