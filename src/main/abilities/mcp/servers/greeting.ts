// How we introduce ourselves to every tool server.
import { platform } from '../../../../platform/current.ts';

/** The version of the protocol that we ask for. */
export const PROTOCOL = '2025-06-18';

/** What "initialize" carries. */
export function greeting() {
  const clientInfo = { name: 'Dorvane', version: platform().app.version };
  return { protocolVersion: PROTOCOL, capabilities: {}, clientInfo };
}
