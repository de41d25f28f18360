// What repair knows beyond English: technical terms, words that only a neighbour can settle, and the user's own.
import type { LexiconState } from '../../../../shared/data/lexicon.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { isPast } from '../words/irregular-verbs.ts';
import { normalizePhrase, normalizeToken } from '../words/normalize.ts';
import { CLASS, hasClass } from '../words/word-classes.ts';

const WRITTEN_FORMS = splitWords(`
  Dorvane DeepSeek OpenRouter TypeScript JavaScript PowerShell Kokoro GitHub Node.js npm API JSON LLM LLMs LPU
  SaaS URL UI UX CSS HTML SDK CLI MCP`);

/** A normalised heard form, and how it is written. */
export const TERMS: ReadonlyMap<string, string> = new Map([
  ...WRITTEN_FORMS.map((term) => [normalizeToken(term), term] as const),
  ['grog', 'Groq'],
]);

/** Nobody is in a mood of that kind. */
const KINDS_OF_MODE = wordSet(`
  agent dictation command instant dark safe focus sleep airplane aeroplane incognito private developer debug edit
  voice offline online god sandbox test demo presentation kiosk fullscreen verbatim literal prose code`);
/** "Switch to silent mood", but "in a writing mood" */
const KINDS_OF_EITHER = wordSet('light read reading write writing meet meeting silent quiet');
/** "The mood was tense" is about feelings. */
const AFTER_MODE = wordSet('button switch toggle setting settings');
const BEFORE_MODES = wordSet('these those both two three different available other various');
const COMPARATIVES = wordSet(`
  better worse more less greater fewer larger smaller bigger longer shorter faster slower older younger higher lower
  rather other earlier later cheaper safer easier harder`);

const CONFUSIONS: readonly {
  heard: string;
  written: string;
  when(previous: string, next: string, earlier: string): boolean;
}[] = [
  { heard: 'mood', written: 'mode', when: (previous) => KINDS_OF_MODE.has(previous) },
  {
    heard: 'mood',
    written: 'mode',
    when: (previous, _, earlier) =>
      KINDS_OF_EITHER.has(previous) && !hasClass(earlier, CLASS.DET | CLASS.ADV),
  },
  { heard: 'mood', written: 'mode', when: (_, next) => AFTER_MODE.has(next) },
  // "All the moods", but not "the moods of the patients"
  {
    heard: 'moods',
    written: 'modes',
    when: (previous, next) => BEFORE_MODES.has(previous) || (previous === 'the' && next === ''),
  },
  // "Faster then before", but not "he said more then left"
  {
    heard: 'then',
    written: 'than',
    when: (previous, next) => COMPARATIVES.has(previous) && next !== '' && !isPast(next),
  },
];

/** The word that was meant, given the normalised word, its neighbours in the same clause, and the word before those. */
export function settleConfusion(
  word: string,
  previous: string,
  next: string,
  earlier: string,
): string | undefined {
  return CONFUSIONS.find(({ heard, when }) => heard === word && when(previous, next, earlier))?.written;
}

/** The normalised forms that the user's dictionary vouches for: each phrase whole, and its longer words. */
export function knownTerms(lexicon: LexiconState | null | undefined): Set<string> {
  const known = new Set<string>();
  if (!lexicon) return known;
  const { fullName, company, nicknames, people, projects, handles, domains, emails } = lexicon.profile;
  const spellings = lexicon.entries.flatMap(({ canonical, variants }) => [canonical, ...variants]);
  for (const phrase of [
    spellings,
    fullName,
    company,
    nicknames,
    people,
    projects,
    handles,
    domains,
    emails,
  ].flat()) {
    const words = normalizePhrase(phrase).split(' ');
    known.add(words.join(''));
    for (const word of words) if (word.length > 2) known.add(word);
  }
  return known;
}
