// Finds groups of words in a request, and knows what of the request no group has explained.
import { either } from '../../text/phrases.ts';
import type { PhraseGroup } from './restyle-words.ts';

const patterns = new WeakMap<PhraseGroup, RegExp>();

/** Whole words stand next to no letter or digit of any script, which `\b` does not know. */
export function patternOf(group: PhraseGroup): RegExp {
  let pattern = patterns.get(group);
  if (!pattern) {
    const whole = String.raw`(?<![\p{L}\p{M}\p{N}])${either(group.words)}(?![\p{L}\p{M}\p{N}])`;
    pattern = new RegExp(group.anywhere ? `${whole}|${either(group.anywhere)}` : whole, 'giu');
    patterns.set(group, pattern);
  }
  return pattern;
}

export class SpokenText {
  readonly #text: string;
  readonly #taken: { start: number; end: number }[] = [];

  constructor(text: string) {
    this.#text = text;
  }

  /** The matches that no earlier one overlaps. The pattern has the `g` flag. */
  take(pattern: RegExp): RegExpExecArray[] {
    return [...this.#text.matchAll(pattern)].filter(({ index: start, 0: { length } }) => {
      const end = start + length;
      const isFree = !this.#taken.some((taken) => start < taken.end && end > taken.start);
      if (isFree) this.#taken.push({ start, end });
      return isFree;
    });
  }

  has(group: PhraseGroup): boolean {
    return this.take(patternOf(group)).length > 0;
  }

  /** Takes nothing. */
  says(pattern: RegExp): boolean {
    return pattern.test(this.#text);
  }

  get isUntouched(): boolean {
    return this.#taken.length === 0;
  }

  /** The words that nothing has taken. */
  leftOver(): string[] {
    let rest = this.#text;
    for (const { start, end } of this.#taken)
      rest = rest.slice(0, start) + ' '.repeat(end - start) + rest.slice(end);
    return rest.split(/[^\p{L}\p{M}\p{N}']+/u).filter(Boolean);
  }
}
