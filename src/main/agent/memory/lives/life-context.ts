// Keeps the user's personal life and each of their businesses apart: whom a section belongs to, and which life a task
// is about. Rules only, no model.
import { clamp, roundTo } from '../../../../shared/basics/numbers.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { countMatches } from '../../../../shared/text/strings.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import type { MemoryIndex } from '../sections/index-entries.ts';
import { wordSet } from '../text/measures.ts';
import { appKey, assignSection, emptyContextFile, type ContextFile } from './contexts-file.ts';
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
const APP_BONUS = 1.8;
const APP_MIN_TASKS = 2;
const APP_MIN_SHARE = 0.75;
const WORD_POINTS = 0.9;
const WORD_CAP = 2.7;
const PERSONAL_WORD_POINTS = 1.5;
const PERSONAL_WORD_CAP = 4.5;
const NAMED_POINTS = 3;
const WINDOW_POINTS = 2.5;
const PERSON_POINTS = 2;
const PINNED_SCORE = 99;

const TERMS_READ = 30;
const MIN_WORD_CHARS = 4;
const WORDS_NAMED = 3;

/** What people call their own life. */
export const PERSONAL_NAMES = ['personal', 'me', 'mylife', 'شخصي'];

export interface LastLife {
  id: string;
  /** When it was chosen. */
  at: number;
}

export interface ContextInput {
  task: string;
  /** The window's title. */
  window?: string;
  app?: string;
  last?: LastLife | null;
  now?: number;
}

export interface ContextChoice {
  /** "personal", a venture's id, or null when the task is clearly about no single life. */
  id: string | null;
  venture: Venture | null;
  reasons: string[];
  score: number;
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
      const word = term.toLowerCase();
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

/** Points for each life, with what they were given for. */
class Tally {
  readonly #lives = new Map<string, { points: number; reasons: string[] }>();

  add(life: string, points: number, reason: string): void {
    const known = this.#lives.get(life) ?? { points: 0, reasons: [] };
    known.points += points;
    known.reasons.push(reason);
    this.#lives.set(life, known);
  }

  /** The best life, when it is good enough and clearly ahead. */
  winner(isLife: (id: string) => boolean) {
    const [first, second] = [...this.#lives]
      .filter(([id]) => isLife(id))
      .map(([id, { points, reasons }]) => ({ id, points, reasons }))
      .toSorted((one, other) => other.points - one.points);
    if (!first || first.points < CHOOSE_AT) return null;
    return second && first.points - second.points < LEAD_BY ? null : first;
  }
}

function tallyNames(tally: Tally, { task, window = '' }: ContextInput, ventures: readonly Venture[]): void {
  const [foldedTask, foldedWindow] = [foldName(task), foldName(window)];
  for (const venture of ventures) {
    const isNamed = ventureTest(venture);
    if (isNamed(foldedTask)) tally.add(venture.id, NAMED_POINTS, `names ${venture.name}`);
    else if (isNamed(foldedWindow)) tally.add(venture.id, WINDOW_POINTS, `the window is ${venture.name}'s`);
  }
}

function tallyPeople(tally: Tally, task: string, index: MemoryIndex, owners: Owners): void {
  const folded = foldName(task);
  for (const { category, section, title } of Object.values(index.entries)) {
    const owner = category === 'people' ? owners.get(section) : null;
    if (!owner || !phraseTest(title)(folded)) continue;
    const whose = owner === PERSONAL_ID ? 'in your own life' : 'one of its people';
    tally.add(owner, PERSON_POINTS, `${title} is ${whose}`);
  }
}

function tallyWords(tally: Tally, task: string, index: MemoryIndex, owners: Owners): void {
  // As the index's terms are made, so that "canoes" finds "canoe".
  const words = [...wordSet(task)];
  for (const [venture, own] of distinctiveWords(index, owners)) {
    const used = words.filter((word) => own.has(word));
    const named = used.slice(0, WORDS_NAMED).join(', ');
    if (used.length > 0)
      tally.add(venture, Math.min(WORD_CAP, used.length * WORD_POINTS), `uses its words (${named})`);
  }
  const personal = countMatches(foldName(task), PERSONAL_WORDS);
  if (personal > 0) {
    const points = Math.min(PERSONAL_WORD_CAP, personal * PERSONAL_WORD_POINTS);
    tally.add(PERSONAL_ID, points, 'a personal errand');
  }
}

function tallyHabits(
  tally: Tally,
  { app, last, now = Date.now() }: ContextInput,
  { apps }: ContextFile,
): void {
  const key = appKey(app);
  const counts = Object.entries((key && apps[key]) || {}).map(([life, count = 0]) => ({ life, count }));
  const total = counts.reduce((sum, { count }) => sum + count, 0);
  const [most] = counts.toSorted((first, second) => second.count - first.count);
  if (most && most.count >= APP_MIN_TASKS && most.count >= APP_MIN_SHARE * total)
    tally.add(most.life, APP_BONUS, `you use ${key} for it`);
  const left = last ? 1 - Math.max(0, now - last.at) / STICKY_MS : 0;
  if (last && left > 0) tally.add(last.id, STICKY * clamp(left, 0, 1), 'the last task was there');
}

const NO_CHOICE: ContextChoice = { id: null, venture: null, reasons: [], score: 0, excluded: new Set() };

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
  const { task, now = Date.now() } = input;
  if (!task.trim()) return NO_CHOICE;
  const ventures = findVentures(index, ventureFile);
  const owners = ownersOf(index, ventures, contexts);
  const isLife = (id: string) => id === PERSONAL_ID || ventures.some((venture) => venture.id === id);
  const choose = (id: string, score: number, reasons: string[]): ContextChoice => ({
    id,
    venture: ventures.find((venture) => venture.id === id) ?? null,
    reasons,
    score,
    excluded: excludedFor(id, owners),
  });

  const { pinned } = contexts;
  if (pinned && pinned.until > now && isLife(pinned.id))
    return choose(pinned.id, PINNED_SCORE, ['you set it']);
  const tally = new Tally();
  tallyNames(tally, input, ventures);
  tallyPeople(tally, task, index, owners);
  tallyWords(tally, task, index, owners);
  tallyHabits(tally, { ...input, now }, contexts);
  const best = tally.winner(isLife);
  return best ? choose(best.id, roundTo(best.points, 1), best.reasons) : NO_CHOICE;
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
  choice: ContextChoice,
  saved: readonly { section: string | null; text: string }[],
  ventures: readonly Venture[],
  app?: string,
): ContextFile {
  const { id, score } = choice;
  if (id === null) return file;
  const others = ventures.filter((venture) => venture.id !== id);
  let changed = file;
  for (const { section, text } of saved) {
    const isFree = section !== null && changed.assignments[section] === undefined;
    if (isFree && !others.some((venture) => names(text, venture)))
      changed = assignSection(changed, section, id);
  }
  const key = appKey(app);
  if (!key || score >= PINNED_SCORE) return changed;
  const counts = changed.apps[key] ?? {};
  return { ...changed, apps: { ...changed.apps, [key]: { ...counts, [id]: (counts[id] ?? 0) + 1 } } };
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
    [id, ...aliases.map(ventureKey), ...domains.map(ventureKey)].includes(key),
  );
  return found?.id ?? null;
}
