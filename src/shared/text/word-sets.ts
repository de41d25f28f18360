// Word tables written as plain text, and the patterns made from them.
import { escapeRegExp, splitWords } from './strings.ts';

/** The words of a text, as a set. */
export function wordSet(words: string): ReadonlySet<string> {
  return new Set(splitWords(words));
}

/** The share of all their words that two sets have in common; 0 when either is empty. */
export function overlap(first: ReadonlySet<string>, second: ReadonlySet<string>): number {
  const shared = first.intersection(second).size;
  return shared === 0 ? 0 : shared / (first.size + second.size - shared);
}

/** A pattern group that matches any of the phrases, longest first. `gap` stands for each space in a phrase. */
export function anyPhrase(phrases: Iterable<string>, gap = String.raw`\s+`): string {
  const longestFirst = [...phrases].toSorted((first, second) => second.length - first.length);
  return `(?:${longestFirst.map((phrase) => escapeRegExp(phrase).replaceAll(' ', gap)).join('|')})`;
}

/** `anyPhrase` over a list written with commas between its phrases. */
export function anyOf(list: string, gap?: string): string {
  const phrases = list.split(',').map((phrase) => phrase.trim());
  return anyPhrase(phrases, gap);
}

/** Word edges that, unlike `\b`, know every script. Both need the `u` flag. */
export const WORD_START = String.raw`(?<![\p{L}\p{N}_])`;
export const WORD_END = String.raw`(?![\p{L}\p{N}_])`;
