// How the rules of the request parser find their phrases.
import type { Recording } from './moments.ts';

/** The request in lower case, with single spaces and one at each end. */
export interface Words {
  text: string;
  /** As it was given. */
  request: string;
  media: readonly string[];
  recording: Recording;
}

/** A whole English word or phrase out of several, each written as a pattern. */
export const whole = (phrases: string) => String.raw`\b(?:${phrases})\b`;
export const says = (english: string, arabic = '') =>
  new RegExp([english && whole(english), arabic].filter(Boolean).join('|'));
/** One phrase, and another within some characters of the same sentence. */
export const near = (first: string, characters: number, second: string) =>
  new RegExp(`${whole(first)}[^.]{0,${characters}}${whole(second)}`);
/** As `near`, for what is to go: "remove the ums and add captions" wants captions. */
export const without = (removal: string, characters: number, thing: string) =>
  new RegExp(String.raw`${whole(removal)}(?:(?!\b(?:add|put)\b)[^.]){0,${characters}}${whole(thing)}`);

export const anyOf = (patterns: readonly RegExp[], text: string) =>
  patterns.some((pattern) => pattern.test(text));
