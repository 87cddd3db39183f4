import { findWayOut } from './wayOut.ts'

interface Server {
  port: number | undefined
  /** Where others found it when it started. */
  origins: string[]
  /** Whether it answers in every network, also in one that the machine comes into later. */
  isEverywhere: boolean
}

/** Where others in the network find the pages. This one was asked for at `host`. */
export async function findNetworkOrigin(
  { port, origins, isEverywhere }: Server,
  host: string | undefined,
): Promise<string | undefined> {
  // Of several networks, the one that the page came over surely works.
  const proven = origins.find((origin) => origin === `http://${host}`)
  if (proven || !isEverywhere) return proven ?? origins[0]
  const wayOut = await findWayOut()
  return wayOut ? `http://${wayOut}:${port}` : origins[0]
}
