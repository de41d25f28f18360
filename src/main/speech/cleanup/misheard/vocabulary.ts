// The words that the misheard-word check knows, and a cheap test of whether a dictation is worth the check.
import { CAPITALISED } from '../../../../shared/text/letters.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { isCommonWord } from '../../../language/text/words/common-words.ts';
import { normalizePhrase, normalizeToken } from '../../../language/text/words/normalize.ts';
import { boundedDistance } from '../../../language/text/words/phonetics.ts';
import { soundsAlike, withoutSpaces } from '../guards/likeness.ts';

const VOCABULARY_LIMIT = 160;
const MAX_ENTRY_CHARS = 48;
const PAIR_LEAST_SOUND = 0.75;
const PAIR_EDIT_SHARE = 0.4;

const DORVANE_WORDS =
  `Dorvane, Jobs page, automations, automation, snippets, voice shortcuts, Fast mode, Instant mode,
  Deep mode, Ask page, Ask mode, agent mode, agent card, Notes, meeting notes, Meetings, Library, Skills, Insights,
  Settings, Dictionary, Integrations, Connections, Feedback page, admin page, polish, onboarding, Chrome helper,
  Chrome extension, Sessions, Read aloud, Caps Lock, hotkey`.split(/,\s+/);
const ACRONYMS = splitWords('AI API UI UX LLM URL JSON SDK CLI MCP CSS HTML');

/** The vocabulary goes to the model as one line with commas between its entries. */
const UNFIT_FOR_THE_LIST = /^\.|[,\r\n]/;
const WORD = /\p{L}[\p{L}'’]*/gu;

function isWorthListing(term: string, form: string): boolean {
  if (!form || term.length > MAX_ENTRY_CHARS || UNFIT_FOR_THE_LIST.test(term)) return false;
  return form.includes(' ') || term !== term.toLowerCase() || !isCommonWord(term);
}

/** The product's own words, then the user's terms, each once. */
export function misheardVocabulary(terms: readonly string[], limit = VOCABULARY_LIMIT): string[] {
  const byForm = new Map([...DORVANE_WORDS, ...ACRONYMS].map((word) => [normalizePhrase(word), word]));
  for (const term of terms) {
    if (byForm.size >= limit) break;
    const form = normalizePhrase(term);
    if (!byForm.has(form) && isWorthListing(term.trim(), form)) byForm.set(form, term.trim());
  }
  return [...byForm.values()].slice(0, limit);
}

function soundsLikeEntry(pair: string, entry: string): boolean {
  if (pair === entry || pair === `${entry}s`) return false;
  const edits = Math.floor(PAIR_EDIT_SHARE * Math.max(pair.length, entry.length));
  return (
    boundedDistance(withoutSpaces(pair), withoutSpaces(entry), edits) <= edits &&
    soundsAlike(pair, entry) >= PAIR_LEAST_SOUND
  );
}

/** True when the transcript holds a non-word, or two words that sound like a phrase of the vocabulary. */
export function mayBeMisheard(transcript: string, vocabulary: readonly string[]): boolean {
  const entries = vocabulary.map(normalizePhrase);
  const known = new Set(entries.flatMap(splitWords));
  const words = transcript.match(WORD) ?? [];
  const isNonWord = (word: string) => {
    const form = normalizeToken(word);
    return /^[a-z]{3,}$/.test(form) && !known.has(form) && !CAPITALISED.test(word) && !isCommonWord(form);
  };
  if (words.some(isNonWord)) return true;

  const phrases = entries.filter((entry) => entry.includes(' '));
  const pairs = words.slice(1).map((word, at) => `${normalizeToken(words[at])} ${normalizeToken(word)}`);
  return pairs.some((pair) => phrases.some((entry) => soundsLikeEntry(pair, entry)));
}
