// The addresses that worked for the product's own hosts, remembered across runs.
import { isIP } from 'node:net';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asRecord, asStrings, isFiniteNumber, isRecord } from '../../../../shared/basics/records.ts';
import { DAY_MS } from '../../../../shared/basics/time.ts';
import { logger } from '../../log/logger.ts';
import { readStoredJson, writeStoredJson } from '../../store/stored-json.ts';
import { type Address, toAddress } from './host-cache.ts';

const log = logger('net');

const BOOK_ADDRESSES = 4;
const BOOK_MAX_AGE_MS = 30 * DAY_MS;
/** An entry that keeps winning is saved again this often, so that it does not age out. */
const RESTAMP_AFTER_MS = DAY_MS;

interface BookEntry {
  /** The latest winner first. */
  addresses: string[];
  /** The winner was found by public DNS. */
  public: boolean;
  at: number;
}

export class AddressBook {
  readonly #hosts = new Map<string, BookEntry>();
  readonly #now: () => number;
  #file: string | undefined;

  constructor(file?: string, now = Date.now) {
    this.#now = now;
    if (file) this.load(file);
  }

  load(file: string): void {
    this.#file = file;
    this.#hosts.clear();
    // They are found again.
    const stored = orElse(() => readStoredJson(file, isRecord), undefined);
    for (const [host, value] of Object.entries(asRecord(stored?.hosts))) {
      const { at, ...entry } = asRecord(value);
      const addresses = asStrings(entry.addresses).filter(isIP).slice(0, BOOK_ADDRESSES);
      if (addresses.length === 0 || !isFiniteNumber(at) || this.#now() - at > BOOK_MAX_AGE_MS) continue;
      this.#hosts.set(host.toLowerCase(), { addresses, public: entry.public === true, at });
    }
  }

  get(host: string): BookEntry | undefined {
    return this.#hosts.get(host.toLowerCase());
  }

  addresses(host: string): Address[] {
    return this.get(host)?.addresses.map(toAddress) ?? [];
  }

  won(host: string, address: string, isPublic: boolean): void {
    const before = this.get(host);
    const isSame = before?.addresses[0] === address && before.public === isPublic;
    if (isSame && this.#now() - before.at <= RESTAMP_AFTER_MS) return;
    this.#change(
      host,
      [...new Set([address, ...(before?.addresses ?? [])])].slice(0, BOOK_ADDRESSES),
      isPublic,
    );
  }

  /** Forgets the public finds that public DNS no longer gives. */
  refreshed(host: string, fresh: readonly Address[]): void {
    const entry = this.get(host);
    if (!entry?.public || fresh.length === 0) return;
    const kept = entry.addresses.filter((known) => fresh.some(({ address }) => address === known));
    if (kept.length < entry.addresses.length) this.#change(host, kept, true);
  }

  save(): void {
    if (!this.#file) return;
    try {
      writeStoredJson(this.#file, { version: 1, hosts: Object.fromEntries(this.#hosts) }, { indent: 2 });
    } catch (error) {
      log.warn(`could not save the remembered addresses: ${errorMessage(error)}`);
    }
  }

  #change(host: string, addresses: string[], isPublic: boolean): void {
    if (addresses.length === 0) this.#hosts.delete(host.toLowerCase());
    else this.#hosts.set(host.toLowerCase(), { addresses, public: isPublic, at: this.#now() });
    this.save();
  }
}

export const sharedAddressBook = new AddressBook();

export function rememberAddressesIn(file: string): void {
  sharedAddressBook.load(file);
}
