// Turns spoken file names ("the user card component", "api dot py") into the references that a chat understands.
import { editDistance } from '../../../../shared/text/edit-distance.ts';
import { trimEndOf } from '../../../../shared/text/spacing.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { boundedDistance } from '../../../language/text/words/phonetics.ts';
import { looksLikeTest, type NameEntry } from '../project/name-entry.ts';

export type ReferenceStyle = 'path' | 'at-path' | 'at-name';

export interface Mentions {
  text: string;
  resolved: { spoken: string; entry: NameEntry; reference: string }[];
  /** The distinct references. */
  literals: string[];
}

interface Token {
  raw: string;
  /** In lower case: ASCII letters, digits and dots. */
  norm: string;
  start: number;
  end: number;
}

interface Names {
  entries: readonly NameEntry[];
  byKey: ReadonlyMap<string, NameEntry[]>;
}

/** `first` and `last` are the tokens that it covers. */
interface Mention {
  entry: NameEntry;
  first: number;
  last: number;
}

const WINDOW_SIZES = [4, 3, 2, 1];
const MIN_SPOKEN_CHARS = 3;

const FILE_WORDS = wordSet('file files');
const KIND_WORDS = wordSet(
  `file files component components module modules class page hook script test tests spec stylesheet styles style
   config helper helpers util utils service store screen view route controller model schema type types interface
   function provider context layout template partial migration handler middleware reducer slice fixture`,
);
const ARTICLES = wordSet('the my our this that');
const SPOKEN_EXTENSIONS = new Map([
  ...splitWords(
    `ts tsx js jsx py css scss json md html go rs java rb vue svelte yaml yml sql sh php kt swift cs cpp toml txt
     mjs cjs`,
  ).map((word) => [word, `.${word}`] as const),
  ...Object.entries({ python: '.py', typescript: '.ts', javascript: '.js' }),
]);

const WORD = /[\p{L}\p{N}][\p{L}\p{N}._'-]*/gu;
const WRITTEN_LIKE_A_NAME = /[A-Z].*[A-Z]|[._\d]/;

function tokenise(text: string): Token[] {
  return [...text.matchAll(WORD)].map(({ 0: word, index }) => {
    const raw = trimEndOf(word, /[._'-]/);
    return { raw, norm: raw.toLowerCase().replace(/[^a-z0-9.]/g, ''), start: index, end: index + raw.length };
  });
}

function namesOf(entries: readonly NameEntry[]): Names {
  const byKey = new Map<string, NameEntry[]>();
  for (const entry of entries) {
    for (const key of [entry.key, ...entry.aliases]) {
      const namesakes = byKey.get(key);
      if (namesakes) namesakes.push(entry);
      else byKey.set(key, [entry]);
    }
  }
  return { entries, byKey };
}

function toleranceFor(spoken: string): number {
  if (spoken.length >= 10) return 2;
  return spoken.length >= 6 ? 1 : 0;
}

function distanceTo(spoken: string, { key, aliases }: NameEntry, tolerance: number): number {
  // The bounded distance gives up early and is never the larger of the two, so it sifts.
  const near = [key, ...aliases].filter((name) => boundedDistance(spoken, name, tolerance) >= 0);
  return Math.min(...near.map((name) => editDistance(spoken, name)));
}

/** The nearest name; then source before tests, and shallow before deep. */
function bestFor(
  spoken: string,
  entries: readonly NameEntry[],
  extension?: string,
): { entry: NameEntry; exact: boolean } | null {
  if (spoken.length < MIN_SPOKEN_CHARS) return null;
  const tolerance = toleranceFor(spoken);
  let best: { entry: NameEntry; exact: boolean; cost: number } | null = null;
  for (const entry of entries) {
    if (extension && entry.ext !== extension) continue;
    const distance = distanceTo(spoken, entry, tolerance);
    if (distance > tolerance) continue;
    const cost =
      distance * 1000 +
      (looksLikeTest(entry) ? 100 : 0) +
      5 * entry.path.split('/').length +
      entry.path.length / 100;
    if (!best || cost < best.cost) best = { entry, exact: distance === 0, cost };
  }
  return best;
}

/** The words of a name without their extension, written ("api.py") or spoken after them ("api dot py"). */
function splitExtension(
  words: string[],
  after: readonly Token[],
): { words: string[]; extension?: string; extraTokens: number } {
  const [, stem = '', suffix = ''] = /^(.+)\.(\w{1,6})$/.exec(words.at(-1) ?? '') ?? [];
  const written = SPOKEN_EXTENSIONS.get(suffix);
  if (written) return { words: words.with(-1, stem), extension: written, extraTokens: 0 };
  const spoken = after[0]?.norm === 'dot' ? SPOKEN_EXTENSIONS.get(after[1]?.norm ?? '') : undefined;
  return { words, extension: spoken, extraTokens: spoken ? 2 : 0 };
}

function spokenForm(words: readonly string[]): string {
  return words.join('').replaceAll('.', '');
}

function mentionAt(tokens: readonly Token[], at: number, size: number, names: Names): Mention | null {
  const span = tokens.slice(at, at + size);
  // A word of another script adds nothing to the spoken form, and must not vanish into a reference.
  if (span.length < size || span.some(({ norm }) => !norm || FILE_WORDS.has(norm))) return null;
  const isAmong = (words: ReadonlySet<string>, index: number) => words.has(tokens[index]?.norm ?? '');

  const { words, extension, extraTokens } = splitExtension(
    span.map(({ norm }) => norm),
    tokens.slice(at + size),
  );
  const end = at + size + extraTokens;
  const kindAfter = isAmong(KIND_WORDS, end);
  const fileBefore = isAmong(FILE_WORDS, at - 1);
  const isCued = Boolean(extension) || kindAfter || fileBefore;

  const spoken = spokenForm(words);
  const match = bestFor(spoken, isCued ? names.entries : (names.byKey.get(spoken) ?? []), extension);
  if (!match) return null;
  // "To user profile" is within two edits of the name, but the "to" is no part of it.
  if (!match.exact && names.byKey.get(spokenForm(words.slice(1)))?.includes(match.entry)) return null;
  const isPlainWord =
    size === 1 && match.entry.words.length < 2 && !WRITTEN_LIKE_A_NAME.test(span[0]?.raw ?? '');
  if (isPlainWord && !isCued) return null;

  const first = fileBefore ? at - 1 : at;
  const takesArticle =
    (kindAfter || fileBefore || isAmong(KIND_WORDS, at + size - 1)) && isAmong(ARTICLES, first - 1);
  return { entry: match.entry, first: takesArticle ? first - 1 : first, last: kindAfter ? end : end - 1 };
}

function findMentions(tokens: readonly Token[], names: Names): Mention[] {
  const mentions: Mention[] = [];
  let firstFree = 0;
  for (let at = 0; at < tokens.length; at++) {
    const mention = WINDOW_SIZES.values()
      .map((size) => mentionAt(tokens, at, size, names))
      .find(Boolean);
    if (!mention) continue;
    mentions.push({ ...mention, first: Math.max(mention.first, firstFree) });
    at = mention.last;
    firstFree = at + 1;
  }
  return mentions;
}

function formatReference({ name, path }: NameEntry, style: ReferenceStyle): string {
  if (style === 'at-name') return `@${name}`;
  return style === 'at-path' ? `@${path}` : `\`${path}\``;
}

export function resolveFileMentions(
  text: string,
  entries: readonly NameEntry[],
  style: ReferenceStyle,
): Mentions {
  const tokens = tokenise(text);
  const resolved: Mentions['resolved'] = [];
  let rewritten = '';
  let copied = 0;
  for (const { entry, first, last } of findMentions(tokens, namesOf(entries))) {
    const start = tokens[first]?.start ?? copied;
    const reference = formatReference(entry, style);
    rewritten += text.slice(copied, start) + reference;
    copied = tokens[last]?.end ?? start;
    resolved.push({ spoken: text.slice(start, copied), entry, reference });
  }
  return {
    text: rewritten + text.slice(copied),
    resolved,
    literals: [...new Set(resolved.map(({ reference }) => reference))],
  };
}
