import { createSocket } from 'node:dgram'
import { once } from 'node:events'
import { networkInterfaces } from 'node:os'

const NO_HARDWARE = '00:00:00:00:00:00'

/**
 * The address by which this machine reaches the world, where phones are, too. Docker, VirtualBox and others keep
 * networks that end at this machine, and a VPN has no hardware.
 */
export async function findWayOut(): Promise<string | undefined> {
  const socket = createSocket('udp4')
  try {
    // Sends nothing: the system only chooses the way.
    socket.connect(9, '192.0.2.1')
    await once(socket, 'connect')
    const { address } = socket.address()
    const adapters = Object.values(networkInterfaces()).flat()
    const adapter = adapters.find((each) => each?.address === address)
    return adapter?.mac === NO_HARDWARE ? undefined : address
  } catch {
    return undefined
  } finally {
    socket.close()
  }
}
