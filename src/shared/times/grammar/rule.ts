// Small pieces from which the grammar of times is built. A rule reads from a place among the words, and gives what it
// understood and the place behind it, or null.
import type { SaidWord } from '../words/said-words.ts';

export interface Read<Value> {
  value: Value;
  next: number;
}

export type Rule<Value> = (words: readonly SaidWord[], at: number) => Read<Value> | null;

/** Words and phrases, each with its meaning. */
export type Phrases<Value> = ReadonlyMap<string, Value>;

function longestIn(phrases: Phrases<unknown>): number {
  return Math.max(0, ...[...phrases.keys()].map((phrase) => phrase.split(' ').length));
}

/** The longest phrase of the table that stands here. No mark may part its words. */
export function oneOf<Value>(phrases: Phrases<Value>): Rule<Value> {
  const longest = longestIn(phrases);
  const openings = new Set([...phrases.keys()].map((phrase) => phrase.split(' ', 1)[0]));
  return (words, at) => {
    if (!openings.has(words[at]?.text)) return null;
    let best: Read<Value> | null = null;
    let phrase = '';
    for (let next = at; next < at + longest; next++) {
      const word = words[next];
      if (!word || (next > at && /[^-]/.test(word.marks))) break;
      phrase = next === at ? word.text : `${phrase} ${word.text}`;
      const value = phrases.get(phrase);
      if (value !== undefined) best = { value, next: next + 1 };
    }
    return best;
  };
}

/** A word of this shape. */
export function shaped<Value>(shape: RegExp, read: (found: RegExpExecArray) => Value | null): Rule<Value> {
  return (words, at) => {
    const found = shape.exec(words[at]?.text ?? '');
    const value = found && read(found);
    return value === null ? null : { value, next: at + 1 };
  };
}

type Values<Rules extends readonly Rule<unknown>[]> = {
  [Place in keyof Rules]: Rules[Place] extends Rule<infer Value> ? Value : never;
};

/** All of them, one after the other. */
export function inOrder<const Rules extends readonly Rule<unknown>[]>(...rules: Rules): Rule<Values<Rules>>;
export function inOrder(...rules: readonly Rule<unknown>[]): Rule<unknown> {
  return (words, at) => {
    const values: unknown[] = [];
    let next = at;
    for (const rule of rules) {
      const read = rule(words, next);
      if (!read) return null;
      values.push(read.value);
      next = read.next;
    }
    return { value: values, next };
  };
}

/** The first that can be read. */
export function either<const Rules extends readonly Rule<unknown>[]>(
  ...rules: Rules
): Rule<Values<Rules>[number]>;
export function either(...rules: readonly Rule<unknown>[]): Rule<unknown> {
  return (words, at) => {
    for (const rule of rules) {
      const read = rule(words, at);
      if (read) return read;
    }
    return null;
  };
}

/** Undefined where it does not stand. */
export function maybe<Value>(rule: Rule<Value>): Rule<Value | undefined> {
  return (words, at) => rule(words, at) ?? { value: undefined, next: at };
}

/** As often as it stands there, also never. */
export function many<Value>(rule: Rule<Value>): Rule<Value[]> {
  return (words, at) => {
    const values: Value[] = [];
    let next = at;
    for (let read = rule(words, next); read && read.next > next; read = rule(words, next)) {
      values.push(read.value);
      next = read.next;
    }
    return { value: values, next };
  };
}

/** With its value turned into another; null where that makes no sense. */
export function as<Value, Meaning>(
  rule: Rule<Value>,
  meaning: (value: Value) => Meaning | null,
): Rule<Meaning> {
  return (words, at) => {
    const read = rule(words, at);
    const value = read && meaning(read.value);
    return read && value !== null ? { value, next: read.next } : null;
  };
}

/** The rule, unless what follows it reads like this. */
export function notBefore<Value>(rule: Rule<Value>, follows: Rule<unknown>): Rule<Value> {
  return (words, at) => {
    const read = rule(words, at);
    return read && !follows(words, read.next) ? read : null;
  };
}
