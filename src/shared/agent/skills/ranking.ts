// Picks the skills that fit a request (BM25, with title and key words weighing triple) and hands them to the model.
import { sum } from '../../basics/numbers.ts';
import { cutText } from '../../text/cut.ts';
import { wordSet } from '../../text/word-sets.ts';
import { skillTokens } from './tokens.ts';
import { breakPlaceholders, isTaughtByRuns, USER_SKILL_LIMITS, type UserSkill } from './user-skill.ts';

const HEAD_WEIGHT = 3;
const K1 = 1.2;
const B = 0.75;
/** From this length on, one word shared with the head is enough. */
const TELLING_TERM_CHARS = 5;
const PLACES = wordSet(`
  computer desktop document download file folder picture memory stick usb flash drive
  الكمبيوتر سطح المكتب المستندات التنزيلات الصور ملف الملف فولدر الفولدر مجلد المجلد الفلاشة فلاشة للفلاشة`);
const isTelling = (term: string) => !PLACES.has(term);
const MIN_SHARE_OF_BEST = 0.4;
/** With no more room than this, another skill is not begun. */
const MIN_ENTRY_CHARS = 200;
const PIECE_CHARS = 32_768;
const BETWEEN_WORDS = /\s/;

const OWN_LEAD =
  "The user's own procedures that fit this task. They added these themselves; follow them where they fit, and prefer them over a general way of doing it:";
const TAUGHT_LEAD =
  'Learned from earlier runs on this computer, and not written by the user. Use it where it fits, and leave it where it does not:';

interface SkillDocument {
  skill: UserSkill;
  /** The texts that were counted, to notice a skill that was changed in place. */
  head: string;
  body: string;
  headTerms: Set<string>;
  frequencies: Map<string, number>;
  length: number;
}

/** Every request is ranked against the same skills, and counting their words is nearly all of the work. */
const documents = new WeakMap<UserSkill, SkillDocument>();

/** The text in pieces that end between words. */
function* wordPieces(text: string): Generator<string> {
  for (let start = 0; start < text.length;) {
    const gap = text.slice(start + PIECE_CHARS).search(BETWEEN_WORDS);
    const end = gap < 0 ? text.length : start + PIECE_CHARS + gap;
    yield text.slice(start, end);
    start = end;
  }
}

/** Counts a skill's words, and stops between one piece of its text and the next. */
function* counting(skill: UserSkill): Generator<void, SkillDocument> {
  const { body } = skill;
  const head = [skill.title, skill.when, ...skill.applies, ...skill.tags].join(' ');
  const known = documents.get(skill);
  if (known?.head === head && known.body === body) return known;

  const headTerms = skillTokens(head);
  const frequencies = new Map<string, number>();
  const count = (terms: readonly string[], weight: number) => {
    for (const term of terms) frequencies.set(term, (frequencies.get(term) ?? 0) + weight);
    return terms.length * weight;
  };
  let length = count(headTerms, HEAD_WEIGHT);
  for (const piece of wordPieces(body)) {
    length += count(skillTokens(piece), 1);
    yield;
  }
  const counted = { skill, head, body, headTerms: new Set(headTerms), frequencies, length };
  documents.set(skill, counted);
  return counted;
}

function documentOf(skill: UserSkill): SkillDocument {
  const steps = counting(skill);
  let step = steps.next();
  while (!step.done) step = steps.next();
  return step.value;
}

/** Counts ahead of the first request, giving way as `pause` says: a skill can be as long as a book. */
export async function countWords(skill: UserSkill, pause: () => Promise<void> | undefined): Promise<void> {
  for (const _piece of counting(skill)) await pause();
}

/** A body mentions many things, so only the head can make a skill a match. */
function headFits({ headTerms, skill }: SkillDocument, terms: readonly string[]): boolean {
  const shared = terms.filter((term) => headTerms.has(term));
  const fits = shared.length >= 2 || shared.some((term) => term.length >= TELLING_TERM_CHARS);
  return fits && (!isTaughtByRuns(skill) || titleFits(skill.title, shared, terms));
}

/**
 * What a run taught is titled by its request, of which one word says little, and where something is nothing: half of the
 * shorter request has to be in both.
 */
function titleFits(title: string, shared: readonly string[], terms: readonly string[]): boolean {
  const tellingIn = (words: readonly string[]) => new Set(words.filter(isTelling)).size;
  const telling = tellingIn(shared);
  return telling > 0 && telling * 2 >= Math.min(tellingIn(skillTokens(title)), tellingIn(terms));
}

/** Best first. */
export function rankUserSkills(
  skills: readonly UserSkill[],
  task: string,
  k: number = USER_SKILL_LIMITS.topK,
): UserSkill[] {
  const terms = [...new Set(skillTokens(task))];
  const candidates = skills.filter(({ body }) => body.trim()).map(documentOf);
  const averageLength = sum(candidates.map(({ length }) => length)) / candidates.length || 1;
  const weighted = terms.map((term) => {
    const holders = candidates.filter(({ frequencies }) => frequencies.has(term)).length;
    return { term, rarity: Math.log(1 + (candidates.length - holders + 0.5) / (holders + 0.5)) };
  });
  const scoreOf = ({ frequencies, length }: SkillDocument) =>
    sum(
      weighted.map(({ term, rarity }) => {
        const frequency = frequencies.get(term) ?? 0;
        return (rarity * frequency * (K1 + 1)) / (frequency + K1 * (1 - B + (B * length) / averageLength));
      }),
    );
  const ranked = candidates
    .filter((candidate) => headFits(candidate, terms))
    .map((candidate) => ({ skill: candidate.skill, score: scoreOf(candidate) }))
    .sort((first, second) => second.score - first.score);
  const floor = (ranked[0]?.score ?? 0) * MIN_SHARE_OF_BEST;
  return ranked
    .filter(({ score }) => score >= floor)
    .slice(0, k)
    .map(({ skill }) => skill);
}

function entryOf({ id, title, when, body }: UserSkill, cap: number): string {
  const steps =
    body.length <= cap
      ? body
      : `${cutText(body, cap).trimEnd()}\n[cut short: skills.read {"id":"${id}"} has the rest]`;
  return breakPlaceholders(`## ${title} (${id})${when && `\nWhen: ${when}`}\n${steps}`);
}

/** The prompt block of the skills that fit, or the empty text. */
export function userSkillBlock(skills: readonly UserSkill[], task: string): string {
  const [own, taught]: [string[], string[]] = [[], []];
  let budget: number = USER_SKILL_LIMITS.promptTotalChars;
  for (const skill of rankUserSkills(skills, task)) {
    if (budget <= MIN_ENTRY_CHARS) break;
    const entry = entryOf(skill, Math.min(USER_SKILL_LIMITS.promptChars, budget));
    (isTaughtByRuns(skill) ? taught : own).push(entry);
    budget -= entry.length;
  }
  const parts = [
    ...(own.length > 0 ? [OWN_LEAD, ...own] : []),
    ...(taught.length > 0 ? [TAUGHT_LEAD, ...taught] : []),
  ];
  return parts.length > 0 ? ['', ...parts].join('\n\n') : '';
}
