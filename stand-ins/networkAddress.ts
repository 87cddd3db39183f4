/**
 * Where phones and other computers in the network find this page: "http://192.168.1.5:4173". Undefined
 * unless the server was started with `--host`.
 */
export async function getNetworkAddress(): Promise<string | undefined> {
  const response = await fetch('/network-address')
  return ((await response.json()) as string | null) ?? undefined
}
