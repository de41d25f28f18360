// The pool's connect operation: finds a host's addresses, races them, and learns from the one that won.
import net from 'node:net';
import tls from 'node:tls';
import type { buildConnector } from 'undici';
import { lazy } from '../../../../shared/basics/lazy.ts';
import { isLoopbackHost } from '../../../../shared/mcp/loopback.ts';
import { type Logger, logger } from '../../log/logger.ts';
import { isOurHost } from '../addresses.ts';
import { type AddressBook, sharedAddressBook } from './address-book.ts';
import { type Address, type AddressSource, HostCache, orderAddresses } from './host-cache.ts';
import { type ConnectRecord, noteConnect } from './ledger.ts';
import { PublicDns } from './public-dns.ts';
import { type Candidate, Race, type RaceOutcome } from './race.ts';

export const RACE_AFTER_MS = 700;
const MAX_ATTEMPTS = 4;
const CONNECT_TIMEOUT_MS = 10_000;
const PUBLIC_DNS_AFTER_MS = 1500;
const SESSION_LIMIT = 32;
const SLOW_CONNECT_MS = 1500;
const KEEP_ALIVE_PROBE_MS = 60_000;

type Target = buildConnector.Options;

export interface ConnectorOptions {
  raceAfterMs: number;
  maxAttempts: number;
  timeoutMs: number;
  hosts: HostCache;
  onRecord: (record: ConnectRecord) => void;
  log: Logger;
  /** Which hosts may be looked up in public DNS and remembered. */
  publicFor: (host: string) => boolean;
  publicAfterMs: number;
  book: AddressBook;
  /** Null turns public DNS off. */
  publicDns: PublicDns | null;
  tls: tls.ConnectionOptions;
}

const sharedPublicDns = lazy(() => new PublicDns());

export function racingConnector(options: Partial<ConnectorOptions> = {}): buildConnector.connector {
  const connector = new Connector({
    raceAfterMs: RACE_AFTER_MS,
    maxAttempts: MAX_ATTEMPTS,
    timeoutMs: CONNECT_TIMEOUT_MS,
    hosts: new HostCache(),
    onRecord: noteConnect,
    log: logger('net'),
    publicFor: isOurHost,
    publicAfterMs: PUBLIC_DNS_AFTER_MS,
    book: sharedAddressBook,
    publicDns: sharedPublicDns(),
    tls: {},
    ...options,
  });
  return (target, callback) => connector.connect(target, callback);
}

class Connector {
  readonly #options: ConnectorOptions;
  readonly #sessions = new Map<string, Buffer>();
  readonly #announcedHosts = new Set<string>();

  constructor(options: ConnectorOptions) {
    this.#options = { ...options, maxAttempts: Math.max(1, options.maxAttempts) };
  }

  connect(target: Target, callback: buildConnector.Callback): void {
    const { hosts, book, publicFor } = this.#options;
    const host = target.hostname.replace(/^\[(.*)\]$/, '$1');
    const publicDns = !net.isIP(host) && publicFor(host) ? this.#options.publicDns : null;
    const startedAt = Date.now();
    let dns: AddressSource = 'lookup';

    const open = (address: string, onConnected: () => void) => this.#open(target, host, address, onConnected);
    const race = new Race({ ...this.#options, host, publicDns, open }, (outcome) => {
      this.#report(outcome, { host, startedAt, dns, ms: Date.now() - startedAt });
      if ('error' in outcome) return callback(outcome.error, null);
      if (publicDns) this.#learn(host, outcome.candidate, publicDns);
      callback(null, outcome.socket.setKeepAlive(true, KEEP_ALIVE_PROBE_MS));
    });

    const remembered = () => (publicDns ? book.addresses(host) : []);
    hosts.resolve(host).then(
      ({ addresses, source }) => {
        dns = source;
        race.run(attemptList(remembered(), addresses));
      },
      (error: unknown) => race.run(attemptList(remembered(), []), error),
    );
  }

  #open(target: Target, host: string, address: string, onConnected: () => void): net.Socket {
    const isSecure = target.protocol === 'https:';
    const place = {
      host: address,
      port: Number(target.port) || (isSecure ? 443 : 80),
      localAddress: target.localAddress ?? undefined,
    };
    if (!isSecure) return net.connect(place, onConnected).setNoDelay(true);

    const servername = target.servername || (net.isIP(host) ? undefined : host);
    const sessionKey = servername ?? host;
    const session = this.#sessions.get(sessionKey);
    return tls
      .connect(
        { ...place, servername, session, ALPNProtocols: ['http/1.1'], ...this.#options.tls },
        onConnected,
      )
      .on('session', (fresh) => this.#keepSession(sessionKey, fresh))
      .setNoDelay(true);
  }

  #keepSession(key: string, session: Buffer): void {
    this.#sessions.delete(key);
    this.#sessions.set(key, session);
    const [oldest] = this.#sessions.keys();
    if (oldest && this.#sessions.size > SESSION_LIMIT) this.#sessions.delete(oldest);
  }

  #report(outcome: RaceOutcome, facts: Pick<ConnectRecord, 'host' | 'startedAt' | 'dns' | 'ms'>): void {
    const { onRecord, log } = this.#options;
    const { host, ms, dns } = facts;
    const { attempts } = outcome;
    if ('error' in outcome) {
      const error = outcome.error.message;
      onRecord({ ...facts, attempts, winner: 0, address: '', error });
      // On this computer it means only that no such program is running.
      const level = isLoopbackHost(host) ? 'info' : 'warn';
      log[level](`${host}: no connection after ${ms}ms and ${attempts} attempt(s) — ${error}`);
      return;
    }
    const { winner, candidate } = outcome;
    onRecord({ ...facts, attempts, winner, ...candidate });
    if (attempts > 1 || ms >= SLOW_CONNECT_MS) {
      const where = candidate.address + describeSource(candidate, dns);
      log.info(`${host}: connected in ${ms}ms on attempt ${winner} of ${attempts} (${where})`);
    }
  }

  #learn(host: string, { address, via }: Candidate, publicDns: PublicDns): void {
    const { book, log } = this.#options;
    const before = book.get(host);
    const isRememberedFind = via === 'remembered' && before?.public === true;
    book.won(host, address, via === 'public' || isRememberedFind);

    if (via === 'public' && !(before?.public && before.addresses[0] === address)) {
      log.warn(`${host}: system DNS addresses unreachable, using public DNS (${address})`);
    }
    if (!isRememberedFind) return;
    if (!this.#announcedHosts.has(host)) {
      this.#announcedHosts.add(host);
      log.info(`${host}: using ${address}, found by public DNS and remembered from last time`);
    }
    if (publicDns.stale(host)) {
      publicDns.refresh(host).then(
        (fresh) => book.refreshed(host, fresh),
        // Without a fresh answer the remembered addresses stand.
        () => {},
      );
    }
  }
}

function attemptList(remembered: Address[], fromSystem: Address[]): Candidate[] {
  const known = new Set(remembered.map(({ address }) => address));
  return [
    ...remembered.map(({ address }): Candidate => ({ address, via: 'remembered' })),
    ...orderAddresses(fromSystem)
      .filter(({ address }) => !known.has(address))
      .map(({ address }) => ({ address })),
  ];
}

function describeSource({ via }: Candidate, dns: AddressSource): string {
  if (via === 'public') return ', public DNS';
  if (via === 'remembered') return ', worked last time';
  return dns === 'stale' ? ', remembered address' : '';
}
