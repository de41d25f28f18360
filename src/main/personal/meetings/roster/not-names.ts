// Tells a participant's name from everything else that a meeting window shows.
import { isSameName, nameKey } from '../../../../shared/language/names.ts';
import type { MeetPlatform } from '../../../../shared/meetings/view.ts';
import { collapseSpaces, splitWords } from '../../../../shared/text/strings.ts';
import { COMMON_UI, PER_PLATFORM, SHELL_ITEMS, VERB_WORDS } from './ui-texts.ts';

const MAX_NAME_LENGTH = 60;
const MAX_NAME_WORDS = 5;

const TAG =
  '(?:you|me|host|co-host|cohost|guest|meeting host|presenting|organiser|organizer|unverified|content)';
const SUFFIX_TAG = new RegExp(String.raw`\s*\(${TAG}(?:, ?${TAG})*\)$`, 'i');
/** "(she/her)" */
const PRONOUNS = /\s*\((?:s?he|they|ze|xe)(?:\s?\/\s?\w+)+\)/i;
const LIST_MARK = /\s*[,;|·•]\s*/;

const COUNTED = 'others?|participants?|people|more|mins?|minutes?|secs?|seconds?|%';
const HALF_OF_DAY = String.raw`[ap]\.?m\.?`;
const TIME_OF_DAY = String.raw`\d{1,2}:\d{2}(?::\d{2})?(?:\s*${HALF_OF_DAY})?`;
const COUNT_LIKE = new RegExp(String.raw`^(?:\d+(?:\s*(?:${COUNTED}))?|${TIME_OF_DAY}|${HALF_OF_DAY})$`, 'i');

const IDENTIFIER = /^[a-z][a-z0-9]*(?:_[a-z0-9]+)+$/;
const FILE_KINDS =
  'jpg|jpeg|png|gif|bmp|ico|svg|webp|exe|lnk|url|msi|bat|cmd|ps1|dll|txt|pdf|doc|docx|xls|xlsx|ppt|pptx|zip|rar|7z|mp3|mp4|mkv|csv|json|log';
const FILE_LIKE = new RegExp(String.raw`[\\/]|^[a-z]:|\.(?:${FILE_KINDS})$`, 'i');
const SHORTCUT = /[\s-]-?\s*shortcut$/i;
const SENTENCE_END = /[.!?…:;]$/;
/** "Omar H." and "John Smith Jr." */
const SHORT_WORD_AT_END = /\s(?:\p{Lu}|[JS]r)\.$/u;
/** Two first names that are also verbs. */
const NAMED_LIKE_A_VERB = /^(?:Will|May)(?: \p{Lu}[\p{L}'’-]*)+$/u;

/** "Ana Ruiz Ana Ruiz" and "Ana, ana" are one name: windows tend to give it twice. */
function collapseDoubled(text: string): string {
  const collapsed = collapseSpaces(text);
  const [first = '', second = '', ...others] = collapsed.split(LIST_MARK);
  if (first && others.length === 0 && isSameName(first, second)) return first;
  const words = collapsed.split(' ');
  if (words.length < 4 || words.length % 2 !== 0) return collapsed;
  const half = words.slice(0, words.length / 2).join(' ');
  return isSameName(half, words.slice(words.length / 2).join(' ')) ? half : collapsed;
}

function cleaned(text: string): string {
  return collapseDoubled(collapseSpaces(text).replace(PRONOUNS, '').replace(SUFFIX_TAG, ''));
}

function isControl(name: string, platform: MeetPlatform): boolean {
  const lower = name.toLowerCase();
  return COMMON_UI.has(lower) || PER_PLATFORM[platform].has(lower) || IDENTIFIER.test(name);
}

function isSentence(name: string): boolean {
  const words = splitWords(name.toLowerCase().replaceAll('’', "'"));
  if (SENTENCE_END.test(name) && !SHORT_WORD_AT_END.test(name)) return true;
  if (words.length > MAX_NAME_WORDS) return true;
  return words.length > 1 && words.some((word) => VERB_WORDS.has(word)) && !NAMED_LIKE_A_VERB.test(name);
}

/** In order: the first that holds gives the reason. */
const REFUSALS: readonly [reason: string, holds: (name: string, platform: MeetPlatform) => boolean][] = [
  ['empty', (name) => !name],
  ['too long', (name) => name.length > MAX_NAME_LENGTH],
  ['a number or a count', (name) => COUNT_LIKE.test(name)],
  ['no letters', (name) => !/\p{L}/u.test(name)],
  ['a UI control', (name) => /^your\b/i.test(name)],
  ['a Windows shell item', (name) => SHELL_ITEMS.has(name.toLowerCase())],
  ['a UI control', isControl],
  ['a file or shortcut', (name) => SHORTCUT.test(name) || FILE_LIKE.test(name)],
  ['a sentence', isSentence],
];

/** Why the text is nobody's name, or null when it is one. */
export function rejectName(text: string, platform: MeetPlatform = 'unknown'): string | null {
  const name = cleaned(text);
  return REFUSALS.find(([, holds]) => holds(name, platform))?.[0] ?? null;
}

/** The name without what the window adds to it, or the empty text when it is none. */
export function acceptName(text: string, platform: MeetPlatform = 'unknown'): string {
  return rejectName(text, platform) === null ? cleaned(text) : '';
}

export interface ValidatedNames {
  names: string[];
  /** How many texts were refused, by reason. */
  rejected: Map<string, number>;
}

export function validateRoster(texts: readonly string[], platform: MeetPlatform): ValidatedNames {
  const names = new Map<string, string>();
  const rejected = new Map<string, number>();
  for (const text of texts) {
    const reason = rejectName(text, platform);
    if (reason) {
      rejected.set(reason, (rejected.get(reason) ?? 0) + 1);
      continue;
    }
    const name = cleaned(text);
    const key = nameKey(name);
    if (!names.has(key)) names.set(key, name);
  }
  return { names: [...names.values()], rejected };
}

export function describeRejections(rejected: ReadonlyMap<string, number>): string {
  return [...rejected].map(([reason, count]) => `${count} ${reason}`).join(', ');
}
