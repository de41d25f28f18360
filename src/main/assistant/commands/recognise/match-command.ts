// Reads a whole utterance as one command, by rules alone.
import type { ActionPlan } from '../../../../shared/commands/action-plan.ts';
import { wholeWords } from '../../../../shared/text/phrases.ts';
import type { CommandContext } from './context.ts';
import {
  matchAppShortcut,
  matchDeletedWords,
  matchMediaKey,
  matchNewLine,
  matchSend,
  matchShortcut,
} from './keys.ts';
import { matchAlarm, matchNote, matchReminder } from './notes.ts';
import { matchNewTab, matchOpen } from './open.ts';
import { asksSomething, clean, spokenOpen } from './prepare.ts';
import { matchEngineSearch, matchSearch } from './search.ts';
import { matchSeek } from './seek.ts';

const OVER_TWELVE_WORDS = /^(?:\S+\s+){12}\S/;

/** Nobody says "you" to the program: "open your books", "look up your flight". */
const TO_SOMEBODY = wholeWords('you(?! tube)|your|yours|yourself');
/** Nor does anybody say "we": "search for a better one before we sign anything". But a reminder may say it. */
const OF_US = wholeWords('we');

type Family = (text: string, context: CommandContext) => ActionPlan | null;

const TAKES_ANY_NAME: readonly Family[] = [matchSearch, matchOpen];

/**
 * The first that gives a plan wins. Fixed phrases come before the families that take any name or amount, or
 * "open a new tab" would look for an app of that name, and "go back a song" would rewind by one second.
 */
const FAMILIES: readonly Family[] = [
  matchSend,
  matchNewLine,
  matchDeletedWords,
  matchAppShortcut,
  matchMediaKey,
  matchShortcut,
  matchSeek,
  matchNewTab,
  matchEngineSearch,
  matchSearch,
  matchOpen,
  matchReminder,
  matchNote,
];

/** What is to be kept may take many words. */
const OF_ANY_LENGTH: readonly Family[] = [matchReminder, matchNote];

const prepared = (utterance: string) => spokenOpen(clean(utterance));

export function matchCommand(utterance: string, context: CommandContext): ActionPlan | null {
  const text = prepared(utterance);
  const plan =
    matchAlarm(text) ??
    (OVER_TWELVE_WORDS.test(text) ? matchLong(text, context) : matchFamily(FAMILIES, text, context));
  // "I need you to send it" is a message, and an Enter cannot be taken back.
  return plan?.kind === 'submit' && TO_SOMEBODY.test(utterance) ? null : plan;
}

/** An alarm must be the whole utterance. Reading its time takes longest, so the rest comes first. */
export function matchCommandAtEnd(phrase: string, context: CommandContext): ActionPlan | null {
  const text = prepared(phrase);
  const plan = OVER_TWELVE_WORDS.test(text) ? null : matchFamily(FAMILIES, text, context);
  return plan && matchAlarm(text) ? null : plan;
}

function matchLong(text: string, context: CommandContext): ActionPlan | null {
  return TO_SOMEBODY.test(text) ? null : matchFamily(OF_ANY_LENGTH, text, context);
}

function matchFamily(families: readonly Family[], text: string, context: CommandContext): ActionPlan | null {
  if (!text || asksSomething(text)) return null;
  for (const family of families) {
    if (TAKES_ANY_NAME.includes(family) && [TO_SOMEBODY, OF_US].some((words) => words.test(text))) continue;
    const plan = family(text, context);
    if (plan) return plan;
  }
  return null;
}
