// Where a fact belongs when nobody says so: its category and its subject, by the words that it is written in.
import { wholeWords } from '../../../../shared/text/phrases.ts';
import { splitWords, upperFirst } from '../../../../shared/text/strings.ts';
import { wordSet as listOf } from '../../../../shared/text/word-sets.ts';
import type { MemoryCategory } from '../../../../shared/memory/categories.ts';

const MAX_LEADING_WORDS = 4;
const MAX_NAME_WORDS = 3;

export const GENERAL = 'General';

const NOT_A_NAME = listOf(`
  the a an user user's i he she they it his her their my our we you your this that these those when if on in at for
  every each always never prefers likes uses wants works lives runs has is was does did can should would will and but
  or not no yes there here`);

/** The first one that finds something decides. */
const CATEGORY_WORDS: readonly (readonly [MemoryCategory, RegExp])[] = [
  [
    'personal',
    wholeWords(
      'wife|husband|son|daughter|kids?|children|mother|father|mum|mom|dad|brother|sister|family|birthday|hobby|hobbies',
      'lives in|born|married|pets?|dog|cat',
    ),
  ],
  [
    'people',
    wholeWords(
      'calls?|meets?|works? with|manager|colleague|coworker|client contact|editor|assistant|teammate|boss|cto|ceo|coo',
      'founder|co-founder|partner|friend|designer|developer|freelancer',
    ),
  ],
  [
    'preferences',
    wholeWords(
      'prefers?|likes?|dislikes?|hates?|always|never|wants?\\b.*\\bto be|tone|style|format|formatted',
    ),
  ],
  [
    'projects',
    wholeWords('projects?|building|launch|launching|relaunch|shipping|working on|roadmap|milestone'),
  ],
  [
    'business',
    wholeWords(
      'company|business|agency|clients?|customers?|revenue|pricing|invoices?|sells|brand|startup|employees|income|earns',
    ),
  ],
  [
    'tools',
    wholeWords(
      'uses?|using|account|logs? in|app|tool|software|dashboard|extension|wordpress|notion|gmail|slack|figma|excel',
      'sheets|chrome|github|vs code|vscode|[a-z\\d-]+\\.(?:com|co|io|ai|dev|net|org|app)',
    ),
  ],
];

const DOMAIN = /\b(?:[a-z\d-]+\.)+(?:com|co|io|ai|dev|net|org|app|uk|de|fr|me)\b/i;

const OUTER_MARKS = /^[^\p{L}\p{N}]+|[^\p{L}\p{N}]+$/gu;
const POSSESSIVE = /['’]s$/i;
const NAME = /^\p{Lu}[\p{L}\p{N}-]*$/u;
const SMALL_START = /^\p{Ll}/u;
const NOT_IN_TITLES = /[^\p{L}\p{N}\s'-]/gu;

const isNotAName = (word: string) => NOT_A_NAME.has(word.toLowerCase());

export function guessCategory(text: string): MemoryCategory {
  const lower = text.toLowerCase();
  return CATEGORY_WORDS.find(([, words]) => words.test(lower))?.[0] ?? 'profile';
}

/** "Dashboards are open all day" begins with no name. */
function isOpeningPlural(word: string, at: number, next: string | undefined): boolean {
  return at === 0 && word.endsWith('s') && next !== undefined && SMALL_START.test(next);
}

function nameIn(text: string): string[] {
  const words = splitWords(text);
  const name: string[] = [];
  for (const [at, raw] of words.entries()) {
    const word = raw.replace(OUTER_MARKS, '').replace(POSSESSIVE, '');
    const counts = NAME.test(word) && !isNotAName(word) && !isOpeningPlural(word, at, words[at + 1]);
    if (counts) name.push(word);
    if (name.length === MAX_NAME_WORDS || (!counts && name.length > 0)) break;
  }
  return name;
}

/** The web domain or the name that a fact is about. */
export function subjectOf(text: string): string | null {
  const domain = DOMAIN.exec(text)?.[0];
  return domain?.toLowerCase() ?? (nameIn(text).join(' ') || null);
}

export function leadingWords(text: string): string {
  const words = splitWords(text.replace(NOT_IN_TITLES, ' '))
    .filter((word) => word.length >= 2 && !isNotAName(word))
    .slice(0, MAX_LEADING_WORDS);
  return upperFirst(words.join(' ')) || GENERAL;
}

/** The name that a text begins with. */
export function openingName(text: string): string | null {
  const name = nameIn(text)[0];
  return name !== undefined && text.startsWith(name) ? name : null;
}
