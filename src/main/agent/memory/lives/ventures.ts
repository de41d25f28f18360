// The user's businesses and projects, found in the memory and in ventures.json, and the names that they go by.
import path from 'node:path';
import {
  asList,
  asRecord,
  asStrings,
  asTrimmed,
  isRecord,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { searchForm } from '../../../../shared/language/search.ts';
import { lettersAndDigits } from '../../../../shared/text/letters.ts';
import { escapeRegExp, splitWords } from '../../../../shared/text/strings.ts';
import { readStoredJson, writeStoredJson } from '../../../core/store/stored-json.ts';
import { refuseInIncognito } from '../read-only.ts';
import type { MemoryIndex, MemoryIndexEntry } from '../sections/index-entries.ts';
import { GENERIC } from './words.ts';

export const PERSONAL_ID = 'personal';
export const SHARED_ID = 'shared';

const MIN_KEY = 3;
const MIN_TITLE_KEY = 4;
const MIN_WORD_KEY = 5;
const MAX_TITLE_CHARS = 60;
const MAX_TITLE_WORDS = 3;
const TERMS_READ = 40;

const PERSONAL_CATEGORIES = ['profile', 'preferences', 'personal'];
const VENTURE_CATEGORIES = ['business', 'projects'];

const ENDINGS = 'com|co|io|ai|app|net|org|eg|store|shop|agency|dev|me|tv|studio';
const ENDING = new RegExp(String.raw`\.(?:${ENDINGS})(?![a-z\d_])`, 'g');
const DOMAIN = new RegExp(String.raw`\b[a-z\d][a-z\d-]{1,62}\.(?:${ENDINGS})\b`, 'gi');
const BRACKETED = /\([^()]*\)/g;
const QUOTE = /["“”«»]/;
const TITLE_WORD = /^[\p{Lu}\p{N}]/u;

export interface Venture {
  /** The key of its name. */
  id: string;
  name: string;
  aliases: string[];
  domains: string[];
}

export function foldName(text: string): string {
  return text.normalize('NFKC').toLowerCase();
}

/** "Blue Finch", "BLUE-FINCH" and "bluefinch.com" have one key. */
export function ventureKey(name: string): string {
  return lettersAndDigits(foldName(name).replace(ENDING, ''));
}

const domainsIn = (text: string) => (text.match(DOMAIN) ?? []).map((domain) => domain.toLowerCase());
const withoutBrackets = (title: string) => title.replace(BRACKETED, ' ').trim();

export function looksLikeVenture(rawTitle: string): boolean {
  const title = rawTitle.trim();
  if (!title || QUOTE.test(title) || title.length > MAX_TITLE_CHARS) return false;
  if (domainsIn(title).length > 0) return true;
  const words = splitWords(withoutBrackets(title));
  return (
    words.length > 0 &&
    words.length <= MAX_TITLE_WORDS &&
    words.every((word) => TITLE_WORD.test(word) && !GENERIC.has(lettersAndDigits(word))) &&
    ventureKey(title).length >= MIN_TITLE_KEY
  );
}

const venturesPath = (dir: string) => path.join(dir, 'ventures.json');

export function readVentureFile(dir: string): UnknownRecord {
  return readStoredJson(venturesPath(dir), isRecord) ?? {};
}

export function addVenture(
  dir: string,
  name: string,
  aliases: readonly string[] = [],
  domains: readonly string[] = [],
): void {
  refuseInIncognito();
  const file = readVentureFile(dir);
  const ventures = asList(file.ventures);
  const isKnown = ventures.some(
    (venture) => asTrimmed(asRecord(venture).name).toLowerCase() === name.toLowerCase(),
  );
  const changed = isKnown ? ventures : [...ventures, { name, aliases, domains }];
  writeStoredJson(venturesPath(dir), { ...file, ventures: changed }, { indent: 2 });
}

class VentureList {
  readonly byId = new Map<string, Venture>();

  add(name: string, aliases: readonly string[], domains: readonly string[]): void {
    const id = ventureKey(name);
    if (id.length < MIN_KEY) return;
    const known = this.byId.get(id) ?? { id, name, aliases: [], domains: [] };
    known.aliases = [...new Set([...known.aliases, ...aliases])];
    known.domains = [...new Set([...known.domains, ...domains])];
    this.byId.set(id, known);
  }
}

/** In the order first met. */
export function findVentures(index: MemoryIndex, file: UnknownRecord = {}): Venture[] {
  const found = new VentureList();
  for (const { category, title, summary } of Object.values(index.entries)) {
    if (VENTURE_CATEGORIES.includes(category) && looksLikeVenture(title))
      found.add(withoutBrackets(title), [], domainsIn(`${title} ${summary}`));
  }
  for (const { name, aliases, domains } of asList(file.ventures).filter(isRecord)) {
    const lowerCase = asStrings(domains).map((domain) => domain.toLowerCase());
    found.add(asTrimmed(name), asStrings(aliases), lowerCase);
  }
  // Lives that are no business have these ids.
  const ignored = new Set([PERSONAL_ID, SHARED_ID, ...asStrings(file.ignore).map(ventureKey)]);
  return [...found.byId.values()].filter(({ id }) => !ignored.has(id));
}

/** Whether a text in its search form holds something. */
export type NameTest = (folded: string) => boolean;

/** A plain search first: almost every text lacks almost every name. */
function wholeName(needle: string, pattern: string): NameTest {
  const whole = new RegExp(String.raw`(?<![\p{L}\p{N}])${pattern}(?![\p{L}\p{N}])`, 'u');
  return (folded) => folded.includes(needle) && whole.test(folded);
}

/** Finds the words of a name in order, however they are joined. */
export function phraseTest(name: string): NameTest {
  const words = searchForm(name).match(/[\p{L}\p{N}]+/gu);
  if (!words?.[0]) return () => false;
  return wholeName(words[0], words.map(escapeRegExp).join(String.raw`[\s._-]*`));
}

export function ventureTest({ name, aliases, domains }: Venture): NameTest {
  const tests = [name, ...aliases].flatMap((called) => {
    const key = searchForm(ventureKey(called));
    return [phraseTest(called), ...(key.length >= MIN_WORD_KEY ? [wholeName(key, escapeRegExp(key))] : [])];
  });
  return (folded) => domains.some((domain) => folded.includes(domain)) || tests.some((test) => test(folded));
}

export function names(text: string, venture: Venture): boolean {
  return ventureTest(venture)(searchForm(text));
}

/** Tells whom a section belongs to by what it holds: "personal", a venture's id, or null when all lives share it. */
export function ownerFinder(ventures: readonly Venture[]): (entry: MemoryIndexEntry) => string | null {
  const ids = new Set(ventures.map(({ id }) => id));
  const tests = ventures.map((venture) => ({ id: venture.id, isNamed: ventureTest(venture) }));
  return ({ category, title, summary, terms }) => {
    if (PERSONAL_CATEGORIES.includes(category)) return PERSONAL_ID;
    const key = VENTURE_CATEGORIES.includes(category) ? ventureKey(withoutBrackets(title)) : '';
    if (ids.has(key)) return key;
    const text = searchForm([title, summary, ...terms.slice(0, TERMS_READ)].join(' '));
    const [only, another] = tests.filter(({ isNamed }) => isNamed(text));
    return only && !another ? only.id : null;
  };
}
