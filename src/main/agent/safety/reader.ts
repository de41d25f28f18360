// What is about to be done, as a model puts it for somebody who does not program. It sees neither the conversation nor the
// reasons of whoever wants it done, and the texts in a deed are data to it.
import { asRecord } from '../../../shared/basics/records.ts';
import { collapseSpaces } from '../../../shared/text/strings.ts';
import { cutText, cutWithEllipsis } from '../../../shared/text/cut.ts';
import { inPlainSight } from '../../../shared/agent/confirm-card.ts';
import type { Act } from '../../../shared/agent/safety/press.ts';
import type { UiLanguage } from '../../../shared/settings/settings.ts';
import { withoutSecrets } from '../../core/files/secret-text.ts';
import { osName } from '../../core/machine/os.ts';
import { extractJson } from '../../core/routes/json-reply.ts';
import { serverPrompt } from '../../core/routes/server-prompts.ts';

export const READER_PROMPT = serverPrompt('agent-reader', 1);

/** Plain data under plain names, as the model is to read it: the lines of a command, or a press and the words around it. */
export type Deed = Readonly<Record<string, string | readonly string[]>>;

export interface Reading {
  /** It changes, sends, spends, deletes, starts or reveals something. Otherwise it only looks, or moves on. */
  acts: boolean;
  /** Nothing is different afterwards, not even by a new file. */
  looks: boolean;
  /** The gravest that it does. */
  kind: Act;
  /** The page only asks once more about what the person has just said yes to. */
  again: boolean;
  /** Whole, with its full stop. */
  sentence: string;
}

/** Of each text in a question. */
export const MOST_CHARS = 4000;
/** Of all of them. */
const MOST_CHARS_TOGETHER = 10 * MOST_CHARS;
const SENTENCE_CHARS = 300;

/** Whether the question holds all of a deed. What a page is about, behind its dialog, is no part of that. */
export function isShownWhole({ page: _page, ...deed }: Deed): boolean {
  const texts = Object.values(deed).flat();
  return (
    texts.every((text) => text.length <= MOST_CHARS && withoutSecrets(text) === text) &&
    texts.join('').length <= MOST_CHARS_TOGETHER
  );
}

/** The question, as one object, so that nothing in it can pass for the end of the data. */
export function questionAbout(deed: Deed, language: UiLanguage): string {
  const shown = (text: string) => cutText(withoutSecrets(text), MOST_CHARS);
  const plain = Object.entries(deed).map(([name, value]) => [
    name,
    typeof value === 'string' ? shown(value) : value.map(shown),
  ]);
  return JSON.stringify({
    system: osName(),
    language: language === 'ar' ? 'Arabic' : 'English',
    ...Object.fromEntries(plain),
  });
}

/** Null for an answer that is of no use. */
export function readingOf(answer: string): Reading | null {
  const { acts, kind = 'other', again, sentence } = asRecord(extractJson(answer));
  const isKnown = kind === 'pays' || kind === 'deletes' || kind === 'looks' || kind === 'other';
  const plain =
    isKnown && typeof sentence === 'string' ? collapseSpaces(inPlainSight(withoutSecrets(sentence))) : '';
  return plain
    ? {
        // What deletes or costs something acts, whatever else the answer says.
        acts: acts !== false || kind === 'pays' || kind === 'deletes',
        looks: acts === false && kind === 'looks',
        kind: kind === 'pays' || kind === 'deletes' ? kind : 'other',
        again: again === true && kind !== 'pays',
        sentence: cutWithEllipsis(plain, SENTENCE_CHARS),
      }
    : null;
}
