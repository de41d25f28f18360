// The first certificate of a domain, out of a log that can be many megabytes long. It is read piece by piece as it
// arrives, because parsing it in one go would hold up the whole program.
import { asRecord, asString, parseJson } from '../../../../shared/basics/records.ts';
import { firstLine } from '../../../../shared/text/cut.ts';

const PIECE_CHARS = 64 * 1024;
/** A piece ends behind an entry. These characters may also stand in a text, so a few places are tried. */
const ENTRY_END = '},';
const MAX_TRIES = 20;

export interface FirstCertificate {
  date: string;
  issuer: string;
  /** The first name that it is for. */
  name: string;
  /** How many certificates the log holds. */
  count: number;
}

function issuerOf(name: string): string {
  const [, quoted, plain] = /(?:^|,\s*)O=(?:"([^"]*)"|([^,]*))/.exec(name) ?? [];
  return quoted ?? plain ?? name;
}

export class CertificateLog {
  #text = '';
  #isList: boolean | undefined;
  #count = 0;
  #earliest: { date: string; entry: Record<string, unknown> } | undefined;

  take(text: string): void {
    this.#text += this.#text ? text : text.trimStart();
    if (this.#isList === undefined && this.#text) {
      this.#isList = this.#text.startsWith('[');
      if (this.#isList) this.#text = this.#text.slice(1);
    }
    if (this.#isList && this.#text.length >= PIECE_CHARS) this.#takePiece();
  }

  /** Call it once, at the end. False when the whole was no JSON. */
  end(): boolean {
    if (!this.#isList) return !this.#text || parseJson(this.#text) !== undefined;
    const entries = parseJson(`[${this.#text}`);
    this.#text = '';
    if (!Array.isArray(entries)) return false;
    this.#note(entries);
    return true;
  }

  /** Null when no entry has a date. */
  earliestCertificate(): FirstCertificate | null {
    if (!this.#earliest) return null;
    const { date, entry } = this.#earliest;
    const name = firstLine(asString(entry.common_name) || asString(entry.name_value));
    return { date, name, issuer: issuerOf(asString(entry.issuer_name)), count: this.#count };
  }

  #takePiece(): void {
    let end = this.#text.length;
    for (let tries = 0; tries < MAX_TRIES; tries++) {
      end = this.#text.lastIndexOf(ENTRY_END, end - 1);
      if (end < 0) return;
      const entries = parseJson(`[${this.#text.slice(0, end + 1)}]`);
      if (!Array.isArray(entries)) continue;
      this.#note(entries);
      this.#text = this.#text.slice(end + ENTRY_END.length);
      return;
    }
  }

  #note(entries: readonly unknown[]): void {
    this.#count += entries.length;
    for (const entry of entries.map(asRecord)) {
      const date = asString(entry.not_before);
      if (/^\d{4}-\d\d-\d\d/.test(date) && !(this.#earliest && this.#earliest.date <= date))
        this.#earliest = { date, entry };
    }
  }
}
