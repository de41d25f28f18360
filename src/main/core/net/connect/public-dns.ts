// Public DNS over HTTPS, for when the system's resolver is slow or gives addresses that do not answer.
import { isIPv4 } from 'node:net';
import { asList, asRecord, asString } from '../../../../shared/basics/records.ts';
import { outsideAddress } from '../addresses.ts';
import { type Address, shared, toAddress } from './host-cache.ts';

const PUBLIC_DNS_TIMEOUT_MS = 2000;
const PUBLIC_DNS_FRESH_MS = 600_000;
const DNS_JSON = 'application/dns-json';
const A_RECORD = 1;

const DOH_ENDPOINTS = [
  { name: 'dnsGoogle', secondary: false },
  { name: 'dnsGoogleSecondary', secondary: false },
  { name: 'dnsCloudflare', secondary: true },
] as const;

export interface DohEndpoint {
  url: string;
  accept: string;
  secondary: boolean;
}

type OnAnswer = (addresses: Address[]) => void;
type PublicLookup = (host: string, onAnswer?: OnAnswer) => Promise<Address[]>;

function withoutRepeats(addresses: string[]): Address[] {
  return [...new Set(addresses)].map(toAddress);
}

function parseDohAnswer(json: unknown): Address[] {
  const answer = asRecord(json);
  if (answer.Status !== 0) return [];
  const records = asList(answer.Answer)
    .map(asRecord)
    .filter(({ type }) => type === A_RECORD);
  return withoutRepeats(records.map(({ data }) => asString(data)).filter(isIPv4));
}

function usualEndpoints(): DohEndpoint[] {
  return DOH_ENDPOINTS.map(({ name, secondary }) => ({
    url: outsideAddress(name),
    accept: DNS_JSON,
    secondary,
  }));
}

/** Asks every endpoint at once. `onAnswer` hears each as it replies, so that a slow one holds nothing up. */
export function dohLookup({
  endpoints = usualEndpoints(),
  timeoutMs = PUBLIC_DNS_TIMEOUT_MS,
} = {}): PublicLookup {
  const ordered = endpoints.toSorted((first, second) => Number(first.secondary) - Number(second.secondary));

  async function ask({ url, accept }: DohEndpoint, host: string, onAnswer?: OnAnswer): Promise<Address[]> {
    const response = await fetch(`${url}?name=${encodeURIComponent(host)}&type=A`, {
      headers: { accept },
      signal: AbortSignal.timeout(timeoutMs),
    });
    if (!response.ok) throw new Error(`${url} answered ${response.status}`);
    const addresses = parseDohAnswer(await response.json());
    if (addresses.length > 0) onAnswer?.(addresses);
    return addresses;
  }

  return async (host, onAnswer) => {
    if (ordered.length === 0) throw new Error('no public DNS endpoints');
    const outcomes = await Promise.allSettled(ordered.map((endpoint) => ask(endpoint, host, onAnswer)));
    const answers = outcomes.filter((outcome) => outcome.status === 'fulfilled');
    if (answers.length > 0) {
      return withoutRepeats(answers.flatMap(({ value }) => value.map(({ address }) => address)));
    }
    const lastFailure = outcomes.findLast((outcome) => outcome.status === 'rejected');
    throw lastFailure?.reason ?? new Error(`public DNS had no answer for ${host}`);
  };
}

export class PublicDns {
  readonly #entries = new Map<string, { addresses: Address[]; at: number }>();
  readonly #lookups = new Map<string, Promise<Address[]>>();
  readonly #lookup: PublicLookup;

  constructor(lookup = dohLookup()) {
    this.#lookup = lookup;
  }

  /** True too when nothing is known of the host. */
  stale(host: string): boolean {
    const entry = this.#entries.get(host);
    return !entry || Date.now() - entry.at > PUBLIC_DNS_FRESH_MS;
  }

  /** The kept answer serves only while it holds an address outside `excluded`. */
  async resolve(host: string, excluded: ReadonlySet<string>, onAnswer?: OnAnswer): Promise<Address[]> {
    const kept = this.#entries.get(host)?.addresses;
    if (!kept?.some(({ address }) => !excluded.has(address))) return this.refresh(host, onAnswer);
    onAnswer?.(kept);
    if (this.stale(host)) this.refresh(host).catch(() => {});
    return kept;
  }

  async refresh(host: string, onAnswer?: OnAnswer): Promise<Address[]> {
    const isJoining = this.#lookups.has(host);
    const addresses = await shared(this.#lookups, host, async () => {
      const found = await this.#lookup(host, onAnswer);
      if (found.length > 0) this.#entries.set(host, { addresses: found, at: Date.now() });
      return found;
    });
    if (isJoining) onAnswer?.(addresses);
    return addresses;
  }
}
