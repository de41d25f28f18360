// Keeps the user's personal life and each of their businesses apart: whom a section belongs to, and which life a task
// is about. Rules only, no model.
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { isSameName } from '../../../../shared/language/names.ts';
import { searchForm } from '../../../../shared/language/search.ts';
import { countMatches } from '../../../../shared/text/strings.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import type { MemoryIndex } from '../sections/index-entries.ts';
import { wordSet } from '../text/measures.ts';
import { assignSection, emptyContextFile, type ContextFile } from './contexts-file.ts';
import {
  findVentures,
  foldName,
  names,
  ownerFinder,
  PERSONAL_ID,
  phraseTest,
  SHARED_ID,
  ventureKey,
  ventureTest,
  type Venture,
} from './ventures.ts';
import { COMMON, PERSONAL_WORDS } from './words.ts';

/** The lowest winning score, and its lowest lead over the runner-up. */
const CHOOSE_AT = 2.5;
const LEAD_BY = 1;
/** The last task's life keeps a bonus, which falls to nothing over this time. */
const STICKY = 1.2;
const STICKY_MS = 45 * MINUTE_MS;
const WORD_POINTS = 0.9;
const WORD_CAP = 2.7;
const PERSONAL_WORD_POINTS = 1.5;
const PERSONAL_WORD_CAP = 4.5;
const NAMED_POINTS = 3;
const PERSON_POINTS = 2;

const TERMS_READ = 30;
const MIN_WORD_CHARS = 4;

/** What people call their own life. */
export const PERSONAL_NAMES = ['personal', 'me', 'mylife', 'شخصي'];

export interface LastLife {
  id: string;
  /** When it was chosen. */
  at: number;
}

export interface ContextInput {
  task: string;
  last?: LastLife | null;
  now?: number;
}

export interface ContextChoice {
  /** "personal", a venture's id, or null when the task is clearly about no single life. */
  id: string | null;
  venture: Venture | null;
  /** The sections that are left out. */
  excluded: ReadonlySet<string>;
}

export interface LifeContext {
  id: string;
  name: string;
  sections: { id: string; title: string }[];
}

type Owners = ReadonlyMap<string, string | null>;

/** By section id. What the user filed by hand comes before what the section holds. */
function ownersOf(index: MemoryIndex, ventures: readonly Venture[], file: ContextFile): Owners {
  const lives = new Set([PERSONAL_ID, ...ventures.map(({ id }) => id)]);
  const ownerOf = ownerFinder(ventures);
  return new Map(
    Object.values(index.entries).map((entry) => {
      const assigned = file.assignments[entry.section];
      return [entry.section, assigned && lives.has(assigned) ? assigned : ownerOf(entry)];
    }),
  );
}

/** By venture, the words that no other business and no shared section uses. */
function distinctiveWords(index: MemoryIndex, owners: Owners): Map<string, Set<string>> {
  const users = new Map<string, string | null>();
  for (const { section, terms } of Object.values(index.entries)) {
    const owner = owners.get(section) ?? null;
    if (owner === PERSONAL_ID) continue;
    for (const term of terms.slice(0, TERMS_READ)) {
      const word = searchForm(term);
      const user = users.get(word);
      if (user !== null) users.set(word, user === undefined || user === owner ? owner : null);
    }
  }
  const words = new Map<string, Set<string>>();
  for (const [word, user] of users) {
    if (user === null || word.length < MIN_WORD_CHARS || COMMON.has(word) || /^\p{N}+$/u.test(word)) continue;
    words.set(user, (words.get(user) ?? new Set()).add(word));
  }
  return words;
}

/** Points for each life. */
class Tally {
  readonly #lives = new Map<string, number>();

  add(life: string, points: number): void {
    this.#lives.set(life, (this.#lives.get(life) ?? 0) + points);
  }

  /** The best life, when it is good enough and clearly ahead. */
  winner(isLife: (id: string) => boolean): string | null {
    const [first, second] = [...this.#lives]
      .filter(([id]) => isLife(id))
      .toSorted(([, one], [, other]) => other - one);
    if (!first || first[1] < CHOOSE_AT) return null;
    return second && first[1] - second[1] < LEAD_BY ? null : first[0];
  }
}

function tallyNames(tally: Tally, task: string, ventures: readonly Venture[]): void {
  const folded = searchForm(task);
  for (const venture of ventures) if (ventureTest(venture)(folded)) tally.add(venture.id, NAMED_POINTS);
}

function tallyPeople(tally: Tally, task: string, index: MemoryIndex, owners: Owners): void {
  const folded = searchForm(task);
  for (const { category, section, title } of Object.values(index.entries)) {
    const owner = category === 'people' ? owners.get(section) : null;
    if (owner && phraseTest(title)(folded)) tally.add(owner, PERSON_POINTS);
  }
}

function tallyWords(tally: Tally, task: string, index: MemoryIndex, owners: Owners): void {
  // As the index's terms are made, so that "canoes" finds "canoe".
  const words = [...wordSet(task)];
  for (const [venture, own] of distinctiveWords(index, owners)) {
    const used = words.filter((word) => own.has(word)).length;
    if (used > 0) tally.add(venture, Math.min(WORD_CAP, used * WORD_POINTS));
  }
  const personal = countMatches(foldName(task), PERSONAL_WORDS);
  if (personal > 0) tally.add(PERSONAL_ID, Math.min(PERSONAL_WORD_CAP, personal * PERSONAL_WORD_POINTS));
}

function tallyLast(tally: Tally, last: LastLife, now: number): void {
  const left = 1 - Math.max(0, now - last.at) / STICKY_MS;
  if (left > 0) tally.add(last.id, STICKY * left);
}

const NO_CHOICE: ContextChoice = { id: null, venture: null, excluded: new Set() };

/** Choosing Personal leaves out every business; choosing a business leaves out only the others. */
function excludedFor(life: string, owners: Owners): Set<string> {
  const others = [...owners].filter(([, owner]) => owner !== null && owner !== life && owner !== PERSONAL_ID);
  return new Set(others.map(([section]) => section));
}

export function chooseContext(
  index: MemoryIndex,
  input: ContextInput,
  ventureFile: UnknownRecord = {},
  contexts: ContextFile = emptyContextFile(),
): ContextChoice {
  const { task, last, now = Date.now() } = input;
  if (!task.trim()) return NO_CHOICE;
  const ventures = findVentures(index, ventureFile);
  const owners = ownersOf(index, ventures, contexts);
  const isLife = (id: string) => id === PERSONAL_ID || ventures.some((venture) => venture.id === id);
  const choose = (id: string): ContextChoice => ({
    id,
    venture: ventures.find((venture) => venture.id === id) ?? null,
    excluded: excludedFor(id, owners),
  });

  const { pinned } = contexts;
  if (pinned && pinned.until > now && isLife(pinned.id)) return choose(pinned.id);
  const tally = new Tally();
  tallyNames(tally, task, ventures);
  tallyPeople(tally, task, index, owners);
  tallyWords(tally, task, index, owners);
  if (last) tallyLast(tally, last, now);
  const best = tally.winner(isLife);
  return best ? choose(best) : NO_CHOICE;
}

/** For the model: which life the task is in, and what that leaves out. */
export function contextLine({ id, venture }: ContextChoice): string {
  if (id === null) return '';
  if (id === PERSONAL_ID) {
    return "This task is part of the user's personal life. Memory from their businesses is left out; do not bring business clients, prices or people into it.";
  }
  const about = venture?.name ?? "one of the user's businesses";
  return `This task is about ${about}. Memory from the user's other businesses is left out; do not mix their clients, prices or people into it.`;
}

/** Files what a run saved under the life that the run was about, unless it names another business. */
export function rememberChoice(
  file: ContextFile,
  { id }: ContextChoice,
  saved: readonly { section: string | null; text: string }[],
  ventures: readonly Venture[],
): ContextFile {
  if (id === null) return file;
  const others = ventures.filter((venture) => venture.id !== id);
  let changed = file;
  for (const { section, text } of saved) {
    const isFree = section !== null && changed.assignments[section] === undefined;
    if (isFree && !others.some((venture) => names(text, venture)))
      changed = assignSection(changed, section, id);
  }
  return changed;
}

/** Personal first, then every business, then what all of them share. */
export function lifeMap(
  index: MemoryIndex,
  ventureFile: UnknownRecord = {},
  contexts: ContextFile = emptyContextFile(),
): LifeContext[] {
  const ventures = findVentures(index, ventureFile);
  const owners = ownersOf(index, ventures, contexts);
  const sectionsOf = (life: string) =>
    Object.values(index.entries)
      .filter(({ section }) => (owners.get(section) ?? SHARED_ID) === life)
      .map(({ section, title }) => ({ id: section, title }));
  return [{ id: PERSONAL_ID, name: 'Personal' }, ...ventures, { id: SHARED_ID, name: 'Shared' }].map(
    ({ id, name }) => ({ id, name, sections: sectionsOf(id) }),
  );
}

/** The life that a name stands for. "Shared" is none. */
export function resolveLife(name: string, ventures: readonly Venture[]): string | null {
  const key = ventureKey(name);
  if (!key) return null;
  if (PERSONAL_NAMES.includes(key)) return PERSONAL_ID;
  const found = ventures.find(({ id, aliases, domains }) =>
    [id, ...[...aliases, ...domains].map(ventureKey)].some((known) => isSameName(known, key)),
  );
  return found?.id ?? null;
}
