// A short-lived cache of the system resolver's answers. A known host never waits for a lookup.
import { ADDRCONFIG } from 'node:dns';
import { lookup as resolveName } from 'node:dns/promises';
import { isIP } from 'node:net';
import { within } from '../../../../shared/basics/time.ts';

const DNS_FRESH_MS = 120_000;
const DNS_TIMEOUT_MS = 5000;

export interface Address {
  address: string;
  family: number;
}

export type AddressSource = 'ip' | 'cache' | 'stale' | 'lookup';
type Lookup = (host: string) => Promise<Address[]>;

export function toAddress(address: string): Address {
  return { address, family: isIP(address) };
}

export function networkError(message: string, code: string): Error {
  return Object.assign(new Error(message), { code });
}

/** IPv4 and IPv6 in turn, so that one broken family costs one attempt and not all of them. */
export function orderAddresses(addresses: readonly Address[]): Address[] {
  const older = addresses.filter(({ family }) => family !== 6);
  const newer = addresses.filter(({ family }) => family === 6);
  return addresses.flatMap((_, index) => [older[index], newer[index]]).filter((item) => item !== undefined);
}

/** Joins the work in flight for `host`, or starts it. */
export function shared<T>(inFlight: Map<string, Promise<T>>, host: string, start: () => Promise<T>) {
  const work = inFlight.get(host) ?? start().finally(() => inFlight.delete(host));
  inFlight.set(host, work);
  return work;
}

const systemLookup: Lookup = (host) => resolveName(host, { all: true, hints: ADDRCONFIG });

export class HostCache {
  readonly #entries = new Map<string, { addresses: Address[]; at: number }>();
  readonly #refreshes = new Map<string, Promise<Address[]>>();
  readonly #lookups = new Map<string, Promise<Address[]>>();
  readonly #lookup: Lookup;
  readonly #now: () => number;
  readonly #timeoutMs: number;

  constructor(lookup = systemLookup, { now = Date.now, timeoutMs = DNS_TIMEOUT_MS } = {}) {
    this.#lookup = lookup;
    this.#now = now;
    this.#timeoutMs = timeoutMs;
  }

  async resolve(host: string): Promise<{ addresses: Address[]; source: AddressSource }> {
    if (isIP(host)) return { addresses: [toAddress(host)], source: 'ip' };
    const entry = this.#entries.get(host);
    if (!entry) return { addresses: await this.refresh(host), source: 'lookup' };
    const isStale = this.#now() - entry.at > DNS_FRESH_MS;
    // With an entry in hand a refresh cannot fail: it falls back on that entry.
    if (isStale) void this.refresh(host);
    return { addresses: entry.addresses, source: isStale ? 'stale' : 'cache' };
  }

  refresh(host: string): Promise<Address[]> {
    return shared(this.#refreshes, host, () =>
      this.#ask(host).catch((error: unknown) => this.known(host) ?? Promise.reject(error)),
    );
  }

  known(host: string): Address[] | null {
    return this.#entries.get(host)?.addresses ?? null;
  }

  remember(host: string, addresses: Address[]): void {
    if (addresses.length > 0) this.#entries.set(host, { addresses, at: this.#now() });
  }

  /** A lookup that outlives the time-out still fills the cache, and the next refresh joins it. */
  async #ask(host: string): Promise<Address[]> {
    const lookup = shared(this.#lookups, host, async () => {
      const found = await this.#lookup(host);
      this.remember(host, found);
      return found;
    });
    const addresses = await within(this.#timeoutMs, lookup, null);
    if (!addresses) {
      throw networkError(`DNS lookup for ${host} took longer than ${this.#timeoutMs}ms`, 'ETIMEOUT');
    }
    if (addresses.length === 0) throw networkError(`no addresses for ${host}`, 'ENOTFOUND');
    return addresses;
  }
}
