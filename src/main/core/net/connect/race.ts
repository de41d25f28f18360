// One connect: attempts on a host's addresses, started a little apart, of which the first to connect wins.
import type { Socket } from 'node:net';
import type { Timer } from '../../../../shared/basics/time.ts';
import { type Address, networkError, orderAddresses } from './host-cache.ts';
import type { PublicDns } from './public-dns.ts';

const PUBLIC_ATTEMPTS = 4;

export interface Candidate {
  address: string;
  via?: 'public' | 'remembered';
}

export interface RaceRules {
  host: string;
  raceAfterMs: number;
  maxAttempts: number;
  timeoutMs: number;
  publicAfterMs: number;
  /** Null when the host has no public fallback. */
  publicDns: PublicDns | null;
  /** Starts one attempt and calls `onConnected` once its socket is usable. */
  open(address: string, onConnected: () => void): Socket;
}

type RaceWin = { attempts: number; socket: Socket; winner: number; candidate: Candidate };
export type RaceOutcome = RaceWin | { attempts: number; error: Error };

function toError(thrown: unknown): Error {
  return thrown instanceof Error ? thrown : new Error(String(thrown));
}

export class Race {
  readonly #rules: RaceRules;
  readonly #onFinish: (outcome: RaceOutcome) => void;
  readonly #sockets: Socket[] = [];
  readonly #tried = new Set<string>();
  readonly #overallTimer: Timer;
  #raceTimer: Timer | undefined;
  #publicTimer: Timer | undefined;
  #list: Candidate[] = [];
  #launches = 0;
  #publicAttempts = 0;
  #attempts = 0;
  #failures = 0;
  #publicLookup: 'unasked' | 'asked' | 'done';
  #lastFailure: Error | undefined;
  #finished = false;

  /** The clock runs from here, so the time-out covers name resolution too. */
  constructor(rules: RaceRules, onFinish: (outcome: RaceOutcome) => void) {
    this.#rules = rules;
    this.#onFinish = onFinish;
    this.#publicLookup = rules.publicDns ? 'unasked' : 'done';
    this.#overallTimer = setTimeout(() => this.#timeOut(), rules.timeoutMs);
  }

  run(list: Candidate[], resolverFailure?: unknown): void {
    if (this.#finished) return;
    this.#list = list;
    if (resolverFailure) this.#lastFailure = toError(resolverFailure);
    if (this.#rules.publicDns) {
      this.#publicTimer = setTimeout(() => void this.#askPublicDns(), this.#rules.publicAfterMs);
    }
    this.#goOn();
  }

  #goOn(): void {
    if (this.#canLaunch()) this.#launch();
    else if (this.#publicLookup === 'unasked') void this.#askPublicDns();
    else this.#giveUpIfSpent();
  }

  #canLaunch(): boolean {
    return this.#list.length > 0 && this.#launches < this.#rules.maxAttempts;
  }

  /** A short list is tried again from its start: a second try often gets through where a packet was lost. */
  #launch(): void {
    clearTimeout(this.#raceTimer);
    const candidate = this.#list[this.#launches++ % this.#list.length];
    if (this.#canLaunch()) this.#raceTimer = setTimeout(() => this.#launch(), this.#rules.raceAfterMs);
    if (candidate) this.#attempt(candidate);
  }

  #attempt(candidate: Candidate): void {
    const winner = ++this.#attempts;
    this.#tried.add(candidate.address);
    try {
      const socket: Socket = this.#rules.open(candidate.address, () =>
        this.#finish({ attempts: this.#attempts, socket, winner, candidate }),
      );
      // The listener stays, so that a loser's late error is not an unhandled one.
      socket.on('error', (error) => this.#noteFailure(error));
      this.#sockets.push(socket);
    } catch (error) {
      this.#noteFailure(toError(error));
    }
  }

  #noteFailure(error: Error): void {
    if (this.#finished) return;
    this.#failures++;
    this.#lastFailure = error;
    this.#goOn();
  }

  async #askPublicDns(): Promise<void> {
    const { publicDns, host } = this.#rules;
    if (!publicDns || this.#publicLookup !== 'unasked') return;
    this.#publicLookup = 'asked';
    for (const { address } of this.#list) this.#tried.add(address);
    try {
      this.#attemptPublic(await publicDns.resolve(host, this.#tried, (early) => this.#attemptPublic(early)));
    } catch (error) {
      this.#lastFailure ??= toError(error);
    }
    this.#publicLookup = 'done';
    this.#giveUpIfSpent();
  }

  #attemptPublic(addresses: Address[]): void {
    for (const { address } of orderAddresses(addresses)) {
      if (this.#finished || this.#publicAttempts >= PUBLIC_ATTEMPTS) return;
      if (this.#tried.has(address)) continue;
      this.#publicAttempts++;
      this.#attempt({ address, via: 'public' });
    }
  }

  #giveUpIfSpent(): void {
    if (this.#failures < this.#attempts || this.#canLaunch() || this.#publicLookup !== 'done') return;
    const error = this.#lastFailure ?? networkError(`no address for ${this.#rules.host}`, 'ENOTFOUND');
    this.#finish({ attempts: this.#attempts, error });
  }

  /** Named as the HTTP client names its own connect time-out, so that callers treat it as one. */
  #timeOut(): void {
    const { host, timeoutMs } = this.#rules;
    const message = `Connect Timeout Error (${host}, ${this.#attempts} attempts in ${timeoutMs}ms)`;
    const error = networkError(message, 'UND_ERR_CONNECT_TIMEOUT');
    error.name = 'ConnectTimeoutError';
    this.#finish({ attempts: this.#attempts, error });
  }

  #finish(outcome: RaceOutcome): void {
    if (this.#finished) return;
    this.#finished = true;
    for (const timer of [this.#overallTimer, this.#raceTimer, this.#publicTimer]) clearTimeout(timer);
    const kept = 'socket' in outcome ? outcome.socket : undefined;
    for (const socket of this.#sockets) if (socket !== kept) socket.destroy();
    this.#onFinish(outcome);
  }
}
