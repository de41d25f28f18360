// Which integrations the agent may use. One that ships with the program always; one that the person has added as a file
// once they have allowed just that file.
import { answerOr } from '../../../../shared/basics/attempt.ts';
import { asRecord } from '../../../../shared/basics/records.ts';
import { liesAt } from '../../../../shared/browser/lies-at.ts';
import { sha256Hex } from '../../../core/store/digest.ts';
import { KeptState } from '../../../core/store/kept-state.ts';
import { normalizeOrigin } from '../../credentials/origins.ts';
import { bareProcess } from '../../desktop/apps/names.ts';
import type { AppIntegration } from './integration.ts';

/** The added integrations, each with the digest of its file as it was loaded. */
const added = new Map<string, string>();

/** The digests of the files that the person has allowed, by their integrations. */
const allowed = new KeptState('allowed-apps.json', asRecord);

export function noteAdded(id: string, file: string): void {
  added.set(id, sha256Hex(file));
}

export const wasAdded = (id: string): boolean => added.has(id);

export function isAllowed(id: string): boolean {
  const digest = added.get(id);
  return digest === undefined || answerOr(() => allowed.current[id] === digest, false);
}

export function allowIntegration(id: string): void {
  allowed.change((before) => ({ ...before, [id]: added.get(id) }));
}

/** Why it may do nothing there, or null. */
export function permitted(
  { id, title, hosts = [], processes }: AppIntegration,
  { url, app = '' }: { url: string | null; app?: string },
): string | null {
  if (!isAllowed(id)) return `${title} has not been allowed to do anything yet`;
  const [host, program] = [normalizeOrigin(url ?? ''), bareProcess(app)];
  if (hosts.some((site) => liesAt(host, site)) || processes.includes(program)) return null;
  return `${title} was not allowed to act on ${host || program || 'wherever this is'}`;
}
