// What a request is about, as a few short tags. They go to the model route, which picks the procedures by them.
import { roleHint } from '../../../../shared/agent/roles.ts';
import { TOOL_TAG_NAMES } from '../../../../shared/agent/skills/stack-tags.ts';
import { hasArabic } from '../../../../shared/language/arabic.ts';
import { openingWords } from '../../../../shared/text/phrases.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import {
  namesFile,
  withoutMaterial,
  withoutNames,
  withoutPlaces,
} from '../../../agent/reasoning/goal/names.ts';
import { allClauses } from '../../../agent/reasoning/goal/orders.ts';
import { arabicClauses } from '../../../agent/reasoning/triage/clauses-in-arabic.ts';
import { APP_TAGS, tagsOfApp } from './focused-app.ts';
import { arabic, textToTag } from './tag-rule.ts';
import { tagsOfTask, TASK_TAGS } from './task-tags.ts';

export const MAX_HINTS = 24;
const MAX_FREE_WORDS = 12;
const MIN_FREE_CHARS = 4;
const FREE_WORD = /^[a-z0-9][a-z0-9.+#-]{1,31}$/;
const BETWEEN_WORDS = /[^a-z0-9+#.-]+/;

const STOP =
  wordSet(`the and for with that this from into then them they their there what when where which will would
  could should have has had about after before your mine please just also make want need open some more most very
  like`);
const TAG_NAMES: ReadonlySet<string> = new Set([
  ...[...TASK_TAGS, ...APP_TAGS].map(([tag]) => tag),
  ...TOOL_TAG_NAMES,
]);

const SERVICE_TAGS: ReadonlyMap<string, string> = new Map([
  ['gmail', 'mail'],
  ['slack', 'slack'],
  ['calendar', 'calendar'],
  ['notion', 'notion'],
  ['docs', 'documents'],
  ['sheets', 'excel'],
  ['drive', 'files'],
]);

function withoutEnds(word: string): string {
  let start = 0;
  let end = word.length;
  const isEdge = (at: number) => word[at] === '.' || word[at] === '-';
  while (start < end && isEdge(start)) start++;
  while (end > start && isEdge(end - 1)) end--;
  return word.slice(start, end);
}

function freeWords(text: string, known: ReadonlySet<string>): Set<string> {
  const found = new Set<string>();
  for (const piece of text.toLowerCase().split(BETWEEN_WORDS)) {
    if (found.size >= MAX_FREE_WORDS) break;
    const word = withoutEnds(piece);
    const isPlain = word.length >= MIN_FREE_CHARS && !STOP.has(word) && !TAG_NAMES.has(word);
    if (isPlain && FREE_WORD.test(word) && !known.has(word)) found.add(word);
  }
  return found;
}

/** Procedures for these tell how one is written or changed. */
const WRITTEN = wordSet('documents resume presentation powerpoint excel msexcel msword');
const USES = openingWords(
  'where|which|when|who|what|is|are|do|does|did|has|have|find|open|show|read|tell me',
  'copy|move|print|zip|send|attach|delete',
);
/** "Send Sara a presentation": it is still to be written. */
const IS_NEW = /\ban?\b/i;
const TELLS_WHERE = /\b(?:is|are) (?:in|on|at|under)\b/i;
/** "Use Excel to…" stands before the order itself. */
const BY_MEANS = /\buse (?:[^\s,]+ ){1,4}to\b/gi;
const USES_IN_ARABIC = arabic(
  'فين|انهي|امتي|مين|ايه|كام|دور|هات|افتح|وريني|اقرا|انسخ|انقل|اطبع|امسح|احذف|بيقول|بتقول',
);

function onlyUses(clause: string): boolean {
  return (USES.test(clause.trim()) && !IS_NEW.test(clause)) || TELLS_WHERE.test(clause);
}

/** What is worked on. To find, open or send a document that is there, nobody need know how one is written. */
function workedOn(request: string): string {
  if (hasArabic(request))
    return arabicClauses(request).every((clause) => USES_IN_ARABIC(textToTag(clause))) ? '' : request;
  const orders = allClauses(request).filter((clause) => !onlyUses(clause));
  return [...(request.match(BY_MEANS) ?? []), ...orders].join('; ');
}

const [, isResearch = () => false] = TASK_TAGS.find(([tag]) => tag === 'research') ?? [];

/** "Compare a.csv with b.csv": there is nothing to look up on the web. The file may also be where the answer goes. */
function looksElsewhere(request: string): boolean {
  const clauses = hasArabic(request) ? arabicClauses(request) : allClauses(request);
  return clauses.some((clause) => !namesFile(clause) && isResearch(textToTag(clause)));
}

/** What somebody is to be reminded of is their own work, and none of the agent's. */
const REMINDERS =
  /(?<!\p{L})(?:remind me|(?:[أا]ف|ف|ذ)ك[ّ]?ر(?:ني|يني)|نب[ّ]?ه(?:ني|يني))(?!\p{L})[^.!?؟;\n]*/giu;

export function skillHints(task: string, { focusProcess = '' }: { focusProcess?: string } = {}): string[] {
  const request = withoutMaterial(task);
  const text = withoutNames(request.replace(REMINDERS, ' '));
  const written = tagsOfTask(withoutPlaces(workedOn(text)));
  const fits = (tag: string) =>
    WRITTEN.has(tag)
      ? written.includes(tag)
      : tag !== 'research' || !namesFile(request) || looksElsewhere(request);
  const tags = new Set([...tagsOfTask(text).filter(fits), ...tagsOfApp(focusProcess)]);
  return [...tags, ...freeWords(text, tags)].slice(0, MAX_HINTS);
}

/** The services that the request touches come first. */
export function withServiceTags(tags: readonly string[], services: readonly string[]): string[] {
  const named = services.flatMap((id) => SERVICE_TAGS.get(id) ?? []);
  return named.length > 0 ? [...new Set([...named, ...tags])].slice(0, MAX_HINTS) : [...tags];
}

export function withRole(tags: readonly string[], role: unknown): string[] {
  const hint = roleHint(role);
  if (!hint) return [...tags];
  return [hint, ...tags.filter((tag) => !tag.startsWith('role.'))].slice(0, MAX_HINTS);
}
