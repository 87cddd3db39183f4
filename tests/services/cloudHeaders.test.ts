import { expect, test } from 'vitest'

import { cloudAuthHeaders, setCloudAuthContext } from '#services/cloudHeaders.ts'

const device = { origin: 'velamin', platform: 'web', groupId: 'D1' }
const deviceHeader = {
  'X-Zentari-Mobile-Requested': '{"group_id":"D1","platform":"web","origin":"velamin"}',
}

test('the headers name what is known of work and device', () => {
  expect(cloudAuthHeaders()).toEqual({})
  setCloudAuthContext({ authorization: '', device })
  expect(cloudAuthHeaders()).toEqual(deviceHeader)
  setCloudAuthContext({ authorization: 'T', device })
  expect(cloudAuthHeaders()).toEqual({ 'x-velamin-authorization': 'T', ...deviceHeader })
  setCloudAuthContext({ authorization: 'T' })
  expect(cloudAuthHeaders()).toEqual({ 'x-velamin-authorization': 'T' })
})
