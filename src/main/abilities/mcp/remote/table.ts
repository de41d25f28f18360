// The remote tool servers, and what is known of each. Reading this loads none of the code that talks to them.
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { type Sayable } from '../../../../shared/language/said.ts';
import type { McpServerConfig } from '../../../../shared/settings/blocks.ts';
import type { AuthChallenge } from '../oauth/challenge.ts';
import type { ServerLists } from '../servers/offers.ts';
import type { StreamableHttpClient } from './http-client.ts';

export interface RemoteServer extends ServerLists {
  /** Its `name` is the slug. */
  config: McpServerConfig;
  slug: string;
  client: StreamableHttpClient;
  state: 'connecting' | 'connected' | 'needs_sign_in' | 'error';
  error: Sayable | null;
  /** It failed for a reason that passes by itself, such as a missing network. */
  mayRecover: boolean;
  /** Of the last refusal. */
  challenge: AuthChallenge | null;
  /** What the server says of itself: name, version, icons. */
  info: UnknownRecord | null;
  instructions: string | null;
}

const records = new Map<string, RemoteServer>();

export function remoteServers(): RemoteServer[] {
  return [...records.values()].toSorted((one, other) => one.slug.localeCompare(other.slug, 'en'));
}

export function remoteBySlug(slug: string): RemoteServer | undefined {
  return records.get(slug);
}

export function keepRemote(server: RemoteServer): void {
  records.set(server.slug, server);
}

export function dropRemote(slug: string): void {
  records.delete(slug);
}
