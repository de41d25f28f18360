// What each integration may touch. One that ships with the program may do all that it declares. One that the person
// added is refused, as nothing yet asks them to allow it. Only in memory: it is given anew at each start.
import { asRecord, asString, asStrings, type UnknownRecord } from '../../../../shared/basics/records.ts';
import type { AppIntegration, IntegrationOperation, Risk } from './integration.ts';
import { bareHost } from './manifest/load-manifest.ts';
import { isRisk, riskOrder } from './manifest/operations.ts';
import { hostOf, processName, servesHost } from './registry.ts';

export interface IntegrationGrant {
  integration: string;
  hosts: readonly string[];
  processes: readonly string[];
  maxRisk: Risk;
  /** When it was given. */
  at: number;
}

const grants = new Map<string, IntegrationGrant>();

function grant(given: IntegrationGrant): IntegrationGrant {
  grants.set(given.integration, given);
  return given;
}

/** As much as the manifest asks for. */
export function grantPermissions(manifest: UnknownRecord, at = Date.now()): IntegrationGrant {
  const { hosts, processes, maxRisk } = asRecord(manifest.permissions);
  return grant({
    integration: asString(manifest.id),
    hosts: asStrings(hosts).map(bareHost),
    processes: asStrings(processes).map(processName),
    maxRisk: isRisk(maxRisk) ? maxRisk : 'safe',
    at,
  });
}

export function grantIntegration(
  { id, hosts = [], processes }: AppIntegration,
  maxRisk: Risk,
  at = Date.now(),
): IntegrationGrant {
  return grant({ integration: id, hosts: [...hosts], processes: [...processes], maxRisk, at });
}

/** @public Nothing calls it yet */
export const grantFor = (id: string): IntegrationGrant | null => grants.get(id) ?? null;
/** @public Nothing calls it yet */
export const revokePermissions = (id: string): void => void grants.delete(id);
/** @public Nothing calls it yet */
export const clearGrants = (): void => grants.clear();

/** Why the operation may not run there, or null. */
export function permitted(
  { id, title }: Pick<AppIntegration, 'id' | 'title'>,
  { name, risk }: Pick<IntegrationOperation, 'name' | 'risk'>,
  { url, app }: { url: string | null; app: string | null },
): string | null {
  const given = grants.get(id);
  if (!given) return `${title} has not been allowed to do anything yet`;
  if (riskOrder(risk) > riskOrder(given.maxRisk))
    return `${title} was allowed up to ${given.maxRisk} actions, and ${name} is ${risk}`;
  const [host, program] = [hostOf(url), processName(app)];
  if (servesHost(given.hosts, host) || given.processes.includes(program)) return null;
  return `${title} was not allowed to act on ${host || program || 'wherever this is'}`;
}

/**
 * The sentences that ask a person to allow an integration which they have added.
 * @public Nothing calls it yet
 */
export function describeRequest(manifest: UnknownRecord): string[] {
  const { hosts, processes } = asRecord(manifest.permissions);
  const places = [...asStrings(hosts), ...asStrings(processes)].join(', ') || 'nothing it has named';
  const operations = Array.isArray(manifest.operations) ? manifest.operations.map(asRecord) : [];
  const summaries = (wanted: Risk) =>
    operations
      .filter(({ risk }) => risk === wanted)
      .map(({ summary }) => asString(summary))
      .join('; ');
  const sentence = (risk: Risk, write: (list: string) => string) => {
    const list = summaries(risk);
    return list ? [write(list)] : [];
  };
  return [
    `${asString(manifest.title)} wants to act on ${places}.`,
    ...sentence(
      'irreversible',
      (list) => `It can do things nothing can undo: ${list}. Each of those will ask you first.`,
    ),
    ...sentence('reversible', (list) => `It can change things you can put back: ${list}.`),
    ...sentence('safe', (list) => `And it can look at things without changing them: ${list}.`),
    'It cannot do anything that is not on this list, and it cannot run code of its own.',
  ];
}
