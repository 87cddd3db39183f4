import { findWayOut } from './wayOut.ts'

interface Server {
  /** Those that the server named when it started. */
  origins: string[]
  /** Whether it answers in every network, also in one that the machine comes into later. */
  isEverywhere: boolean
}

/** Where others in the network find the pages. `host` is the one by which this page was asked for. */
export async function findNetworkOrigin(
  { origins, isEverywhere }: Server,
  host: string | undefined,
): Promise<string | undefined> {
  const [first] = origins
  // Of several networks, the one that the page came over surely works.
  const proven = origins.find((origin) => origin === `http://${host}`)
  if (proven || !first || !isEverywhere) return proven ?? first
  const wayOut = await findWayOut()
  return wayOut ? first.replace(new URL(first).hostname, wayOut) : first
}
