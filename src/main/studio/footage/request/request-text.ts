// A request, as the rules read it phrase by phrase. What none of them has read stays behind.
import { asString, isRecord } from '../../../../shared/basics/records.ts';

/** Whole English words or phrases, and Arabic ones within a word. */
export const says = (english: string, arabic = '') =>
  new RegExp(
    [english && String.raw`\b(?:${english})\b`, arabic && `[ء-ي]*(?:${arabic})[ء-ي]*`]
      .filter(Boolean)
      .join('|'),
  );

/** One phrase, and another within some characters of the same sentence. "Remove the ums and add captions" adds them. */
export const near = (first: string, characters: number, second: string) =>
  new RegExp(String.raw`\b(?:${first})\b(?<between>(?:(?!\badd\b)[^.]){0,${characters}})\b(?:${second})\b`);

export class RequestText {
  readonly text: string;
  #unread: string;

  constructor(text: string) {
    this.text = text;
    this.#unread = text;
  }

  has(...patterns: readonly RegExp[]): boolean {
    return patterns.some((pattern) => pattern.test(this.text));
  }

  /** The parts that a phrase names. It is still to be read. */
  find(pattern: RegExp): Partial<Record<string, string>> {
    return pattern.exec(this.text)?.groups ?? {};
  }

  /** Whether one of the phrases is there. All of them are read then, but for what stands between their words. */
  reads(...patterns: readonly RegExp[]): boolean {
    for (const pattern of patterns)
      this.#unread = this.#unread.replace(new RegExp(pattern, 'g'), (...parts: unknown[]) => {
        const groups = parts.at(-1);
        return ` ${isRecord(groups) ? asString(groups.between) : ''} `;
      });
    return this.has(...patterns);
  }

  wordsLeft(small: ReadonlySet<string>): string[] {
    const words = this.#unread.match(/[\p{L}\p{N}][\p{L}\p{N}\p{M}:.'’-]*/gu) ?? [];
    return words
      .map((word) => word.replace(/[.:'’-]+$/, ''))
      .filter((word) => !small.has(word) && !small.has(word.replace(/^و/, '')));
  }
}
