// What the name of an application means: its normal form, the installed app that it fits, the windows that it owns.
import { SCHEME_TARGET } from '../../../agent/safety/addresses.ts';
import { searchForm } from '../../../../shared/language/search.ts';
import { editDistance } from '../../../language/text/words/phonetics.ts';

export interface AppEntry {
  name: string;
  /** What to start it by: a shortcut, a program or an address. */
  target?: string;
  /** A URL scheme that starts it, without the colon. */
  protocol?: string;
  process?: string;
  /** What a Store app is called in any language of Windows, where `name` is in the user's. */
  packageName?: string;
  /** "builtin" is an entry made up for a name that the index does not know. */
  source: 'start-menu' | 'store' | 'app-paths' | 'builtin';
}

export interface AppMatch {
  entry: AppEntry;
  score: number;
}

export const SCORE = { exact: 3, words: 2, headNounBonus: 0.5, nearMiss: 1 };
/** Anything shorter is the beginning of too many names. */
const LEAST_PREFIX = 3;

const TRAILING_VERSION = /\s+\d+(?:\.\d+)*$/;
const NOT_PART_OF_A_NAME = /[^\p{L}\p{M}\p{Nd}+]+/gu;
const NOT_THE_APP = /\buninstall/;
const LAUNCHABLE_FILE = /\.(?:lnk|url|exe|appref-ms|bat|cmd|msc|cpl)$/i;

/** The parts of Windows whose process is not called what they are. */
const WINDOW_PROCESSES: readonly [names: RegExp, process: string][] = [
  [/^(?:windows\s+)?settings$/i, 'SystemSettings'],
  [/^(?:(?:file\s+)?explorer|this\s+pc)$/i, 'explorer'],
  [/^task\s*manager$/i, 'Taskmgr'],
  [/^control\s+panel$/i, 'control'],
  [/^(?:microsoft\s+)?store$/i, 'WinStore.App'],
  [/^snipping\s+tool$/i, 'SnippingTool'],
  [/^calculator$/i, 'CalculatorApp'],
  [/^photos$/i, 'Photos'],
];

/** Lower case, without punctuation or a trailing version number. The letters of every script stay. */
export function normalise(text: string): string {
  return searchForm(text).replace(TRAILING_VERSION, '').replace(NOT_PART_OF_A_NAME, ' ').trim();
}

function compactName(text: string): string {
  return normalise(text).replaceAll(' ', '');
}

/** A process name in lower case, without ".exe". */
export function bareProcess(name: string): string {
  return name
    .trim()
    .toLowerCase()
    .replace(/\.exe$/, '');
}

export function matchesProcess(actual: string, wanted: string): boolean {
  const [running, named] = [bareProcess(actual), bareProcess(wanted)];
  if (!running || !named) return false;
  if (running === named) return true;
  return named.length >= LEAST_PREFIX && (running.startsWith(named) || named.startsWith(running));
}

function scoreName(asked: string, installed: string): number {
  const [query, name] = [normalise(asked), normalise(installed)];
  if (!query || !name) return 0;
  const compact = compactName(asked);
  if (query === name || (compact.length >= LEAST_PREFIX && compact === compactName(installed)))
    return SCORE.exact;
  if (name.startsWith(`${query} `) || query.startsWith(`${name} `)) return SCORE.words;

  const [queryWords, nameWords] = [query.split(' '), name.split(' ')];
  const isInName = (word: string) =>
    nameWords.some((part) => (word.length >= LEAST_PREFIX ? part.startsWith(word) : part === word));
  if (queryWords.every(isInName)) {
    return SCORE.words + (queryWords.at(-1) === nameWords.at(-1) ? SCORE.headNounBonus : 0);
  }
  return editDistance(query, name) <= Math.max(1, Math.floor(query.length / 4)) ? SCORE.nearMiss : 0;
}

/** What packages are called is too unlike names for a near miss to count. */
function scoreApp(asked: string, { name, packageName = '' }: AppEntry): number {
  const byPackage = scoreName(asked, packageName);
  return Math.max(scoreName(asked, name), byPackage >= SCORE.words ? byPackage : 0);
}

/** Of equal scores the shorter name wins, then the earlier. */
export function matchApp(name: string, entries: readonly AppEntry[]): AppMatch | null {
  const [best] = entries
    .map((entry) => ({ entry, score: scoreApp(name, entry) }))
    .filter(({ score }) => score > 0)
    .sort((one, other) => other.score - one.score || one.entry.name.length - other.entry.name.length);
  return best ?? null;
}

export function suggestApps(name: string, entries: readonly AppEntry[], limit = 3): string[] {
  const query = normalise(name);
  if (!query) return [];
  const bound = Math.max(2, Math.floor(query.length / 3));
  return entries
    .map((entry) => ({ entry, distance: editDistance(query, normalise(entry.name)) }))
    .filter(({ distance }) => distance <= bound)
    .sort((one, other) => one.distance - other.distance)
    .slice(0, limit)
    .map(({ entry }) => entry.name);
}

export function processAliases(name: string): string[] {
  return WINDOW_PROCESSES.filter(([names]) => names.test(name.trim())).map(([, process]) => process);
}

/** "Inbox - Outlook" matches "outlook". */
export function titleMatches(title: string, name: string): boolean {
  const [shown, wanted] = [normalise(title), normalise(name)];
  if (wanted.length < LEAST_PREFIX) return false;
  return shown === wanted || shown.startsWith(`${wanted} `) || shown.endsWith(` ${wanted}`);
}

/** A folder that happens to carry an app's name is not that app. */
export function isFolderWindow(window: { process: string } | null, name: string): boolean {
  return bareProcess(window?.process ?? '') === 'explorer' && !processAliases(name).includes('explorer');
}

export function isLaunchable(entry: AppEntry): boolean {
  const name = normalise(entry.name);
  if (!name || NOT_THE_APP.test(name)) return false;
  const target = entry.target?.trim().toLowerCase();
  if (!target || entry.source === 'store' || SCHEME_TARGET.test(target)) return true;
  if (entry.source === 'app-paths') return target.endsWith('.exe') && !target.includes('\\windowsapps\\');
  return LAUNCHABLE_FILE.test(target);
}

export function launchableApps(entries: readonly AppEntry[]): AppEntry[] {
  return entries.filter(isLaunchable);
}
