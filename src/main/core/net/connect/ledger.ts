// The last connects, for the line of a dictation's timing report that says what the network cost it.
import type { AddressSource } from './host-cache.ts';

const LEDGER_SIZE = 64;

export interface ConnectRecord {
  host: string;
  startedAt: number;
  ms: number;
  attempts: number;
  /** The attempt that connected, counted from 1; 0 on failure. */
  winner: number;
  address: string;
  dns: AddressSource;
  /** Set when the address that connected was not from the system's answer. */
  via?: 'public' | 'remembered';
  error?: string;
}

const ledger: ConnectRecord[] = [];
/** Of which host the connects count; empty for any. */
let timedHost = '';

export function noteConnect(record: ConnectRecord): void {
  ledger.push(record);
  if (ledger.length > LEDGER_SIZE) ledger.shift();
}

export function setTimedHost(host: string): void {
  timedHost = host;
}

export function recentConnects(since: number): ConnectRecord[] {
  return ledger.filter((record) => record.startedAt >= since && (!timedHost || record.host === timedHost));
}

/** Connects that began before `stoppedSpeakingAt` cost the user no waiting, and are counted apart. */
export function describeConnects(records: readonly ConnectRecord[], stoppedSpeakingAt?: number): string {
  if (records.length === 0) return 'no new connection';
  const kinds: [label: string, test: (record: ConnectRecord) => boolean][] = [
    ['opened', () => true],
    ['raced', ({ attempts }) => attempts > 1],
    ['failed', ({ winner }) => winner === 0],
    ['while speaking', ({ startedAt }) => stoppedSpeakingAt !== undefined && startedAt < stoppedSpeakingAt],
  ];
  const counts = kinds.flatMap(([label, test]) => {
    const count = records.filter(test).length;
    return count > 0 ? [`${count} ${label}`] : [];
  });
  return `connect ${Math.max(...records.map(({ ms }) => ms))}ms (${counts.join(', ')})`;
}
