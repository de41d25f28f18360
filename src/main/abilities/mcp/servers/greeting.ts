// How we introduce ourselves to tool servers.

/** The version of the protocol that we ask for. */
export const PROTOCOL = '2025-06-18';

/** What "initialize" carries. Each of our clients has a version of its own, by which servers know what it can do. */
export function greeting(name: string, version: string) {
  return { protocolVersion: PROTOCOL, capabilities: {}, clientInfo: { name, version } };
}
