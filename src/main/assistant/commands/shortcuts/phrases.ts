// The phrases of voice commands and routines: how they are cleaned, compared and shown.
import { asList, asString } from '../../../../shared/basics/records.ts';
import { hasTailSlot, TAIL_SLOT, withoutTailSlot } from '../../../../shared/commands/voice-shortcuts.ts';
import { normalizeForMatch } from '../../../../shared/language/arabic.ts';
import { said, type Sayable } from '../../../../shared/language/said.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { trimEndOf } from '../../../../shared/text/spacing.ts';
import { collapseSpaces, splitWords, upperFirst } from '../../../../shared/text/strings.ts';

const MAX_PHRASES = 8;
const MAX_PHRASE_CHARS = 120;

export interface WithPhrases {
  phrases: readonly string[];
}

export function phraseWords(phrase: string): string[] {
  return splitWords(normalizeForMatch(withoutTailSlot(phrase)));
}

export function canBeSaid(phrase: string): boolean {
  return phraseWords(phrase).length > 0;
}

export function cleanPhrases(list: unknown): { phrases: string[] } | { error: Sayable } {
  const tidied = asList(list).map((entry) => collapseSpaces(cutText(asString(entry), MAX_PHRASE_CHARS)));
  const phrases = [...new Set(tidied.filter(canBeSaid))];
  if (phrases.length === 0) return { error: 'Add a phrase to say.' };
  if (phrases.length > MAX_PHRASES) return { error: `At most ${MAX_PHRASES} phrases.` };
  const misplaced = phrases.find((phrase) => withoutTailSlot(phrase).toLowerCase().includes(TAIL_SLOT));
  if (misplaced) {
    const values = { slot: TAIL_SLOT, phrase: misplaced };
    return { error: said('"{slot}" can only go at the end of a phrase: "{phrase}".', values) };
  }
  return { phrases };
}

function clashKey(phrase: string): string {
  return (hasTailSlot(phrase) ? 'tail:' : '') + phraseWords(phrase).join('');
}

/** The first phrase of the draft that sounds the same as one of the items'. */
export function phraseClash(draft: WithPhrases, items: readonly WithPhrases[]): string | null {
  const taken = new Set(items.flatMap(({ phrases }) => phrases.map(clashKey)));
  return draft.phrases.find((phrase) => taken.has(clashKey(phrase))) ?? null;
}

export function shortcutLabel(item: WithPhrases, phrase = item.phrases[0] ?? ''): string {
  return upperFirst(trimEndOf(withoutTailSlot(phrase).trim(), /[:,\s]/)) || 'Voice command';
}
