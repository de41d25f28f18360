// Words as the search table holds them: keyed hashes of their stems, which only the same word under the same key gives.
import { createHmac } from 'node:crypto';
import { sha256Hex } from '../../../core/store/digest.ts';
import { tokenize, wordsToFind } from '../question/tokenize.ts';

const BLIND_CHARS = 12;
const ALPHABET = 'abcdefghijklmnopqrstuvwxyz234567';
const BITS_PER_CHAR = 5n;
const MAX_CACHED = 250_000;
const MAX_QUERY_TERMS = 24;

/** The first 60 bits of the hash, in base 32. */
function blindToken(key: Uint8Array, word: string): string {
  const hash = createHmac('sha256', key).update(word).digest();
  let bits = hash.readBigUInt64BE() >> 4n;
  let token = '';
  while (token.length < BLIND_CHARS) {
    token = ALPHABET.charAt(Number(bits & 31n)) + token;
    bits >>= BITS_PER_CHAR;
  }
  return token;
}

export class Blinder {
  readonly #key: Uint8Array;
  readonly #cache = new Map<string, string>();

  constructor(key: Uint8Array) {
    this.#key = key;
  }

  blind(word: string): string {
    const known = this.#cache.get(word);
    if (known) return known;
    const token = blindToken(this.#key, word);
    if (this.#cache.size >= MAX_CACHED) this.#cache.clear();
    this.#cache.set(word, token);
    return token;
  }

  /** What the search table receives for a text. */
  indexText(text: string): string {
    return tokenize(text)
      .map((word) => this.blind(word))
      .join(' ');
  }

  /** The different words of a question. */
  queryTerms(text: string, max = MAX_QUERY_TERMS): string[] {
    return [...wordsToFind(text, max)].map((word) => this.blind(word));
  }
}

/** A query for any of the terms. They are blinded, so none holds a quotation mark. */
export function matchAny(terms: readonly string[]): string {
  return terms.map((term) => `"${term}"`).join(' OR ');
}

const TOKENIZER_SCHEME = 1;
const FINGERPRINT_DIGITS = 16;

/** Never changed: its tokens are to change only when the tokenizer does. */
const PROBE = `We don't ship reports on Fridays; the buildings and their owners come first.
running, walked, boxes, companies, classes, Omar's
الاجتماعات والمشروع بالمدينة للشركة أسماء
Café Zürich 42 v2.1 follow-up sara@example.com
عايز اعرف احنا اتفقنا على ايه في الميزانية بتاعت الشهر ده`;

/** Changes when stored words would be looked for under other tokens. */
export function tokenizerFingerprint(): string {
  const made = JSON.stringify({ scheme: TOKENIZER_SCHEME, tokens: tokenize(PROBE) });
  return sha256Hex(made).slice(0, FINGERPRINT_DIGITS);
}
