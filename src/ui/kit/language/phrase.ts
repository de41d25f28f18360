// The shapes of translatable text. Free of the tables themselves, so anything may import it.
import type { Sayable, TextValues } from '../../../shared/language/said.ts';

/** Looks a whole English text up, then fills its `{name}` placeholders. What the main process said brings its own values. */
export type Translate = (text: Sayable, values?: TextValues) => string;

/** The default export of every `*.ar.ts` file: the exact English text, and its Arabic. */
export type ArabicRows = Readonly<Record<string, string>>;

/** Marks an English text that a table holds for a later `t(...)`, so that the check for missing rows sees it. */
export function phrase<const Text extends string>(text: Text): Text {
  return text;
}
