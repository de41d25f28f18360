// A transcript as words and the separators between them. Rendering gives the text back byte for byte.
import { normalizeToken } from '../words/normalize.ts';

export interface Token {
  text: string;
  /** Everything up to the next token: spaces, punctuation, line breaks. */
  after: string;
  /** The normalised form, where it was worked out once for a pass that looks at each word many times. */
  form?: string;
}

export interface RepairToken extends Token {
  /** Part of a web address or a Windows path, whose colons and backslashes split it into several tokens. */
  inPath: boolean;
}

const WORD = /[\p{L}\p{N}](?:[\p{L}\p{N}'’._@/-]*[\p{L}\p{N}])?/gu;

export function splitTokens(text: string): { lead: string; tokens: RepairToken[] } {
  const spans: { word: string; start: number; inPath: boolean }[] = [];
  let end = 0;
  for (const chunk of text.split(/\s+/)) {
    const inPath = /\\|:\/\//.test(chunk);
    // Not `matchAll`, which copies its pattern for every chunk.
    for (const word of chunk.match(WORD) ?? []) {
      const start = text.indexOf(word, end);
      end = start + word.length;
      spans.push({ word, start, inPath });
    }
  }
  const tokens = spans.map(({ word, start, inPath }, at) => ({
    text: word,
    after: text.slice(start + word.length, spans[at + 1]?.start),
    inPath,
  }));
  return { lead: text.slice(0, spans[0]?.start), tokens };
}

export function render(tokens: readonly Token[]): string {
  return tokens.map(({ text, after }) => text + after).join('');
}

/** A token's normalised form; empty for no token. */
export function formOf(token: Token | undefined): string {
  return token?.form ?? normalizeToken(token?.text);
}

/** An address, a path, a number, a contraction or a compound: no plain word. */
export function isStructured(token: RepairToken): boolean {
  return token.inPath || /[/@._'’\d-]/.test(token.text);
}

/** Whether the next token follows with nothing but one space between. */
export function runsOn({ after }: Token): boolean {
  return after === ' ' || after === '';
}

/** "Goin'" and "nothin'" are written as they were said. */
export function isClipped(token: Token): boolean {
  return /^['’]/.test(token.after) && token.text.endsWith('in');
}

export function startsWithCapital(token: Token | undefined): boolean {
  return /^\p{Lu}/u.test(token?.text ?? '');
}

export function isSingleLetter(token: Token | undefined): boolean {
  return /^[a-z]$/i.test(token?.text ?? '');
}

/** Whether the token after `previous` is the first of its sentence. */
export function followsSentenceEnd(previous: Token | undefined): boolean {
  return !previous || /[.?!\n]\s*$/.test(previous.after.slice(-8));
}
