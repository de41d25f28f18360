// Turns a spoken request into search queries: its head noun with its most telling modifiers.
import { cutText } from '../../../../shared/text/cut.ts';
import { blankOut, either, wholeWords } from '../../../../shared/text/phrases.ts';
import { trimBothOf } from '../../../../shared/text/spacing.ts';
import { collapseSpaces, splitWords } from '../../../../shared/text/strings.ts';
import { anyPhrase, wordSet } from '../../../../shared/text/word-sets.ts';

const CHOSEN_MODIFIERS = 4;
const NAMED_MODIFIERS = 3;
const MIN_MODIFIER_CHARS = 3;
const WHOLE_REQUEST_CHARS = 160;
const EXPLANATION_CHARS = 60;

/** What is looked for. The longest one in a request is its head. */
const HEAD_NOUNS = [
  'masterclass,master class,course,courses,class,classes,certification,certificate,degree,bootcamp,workshop',
  'training,curriculum,syllabus,programme,program,tutorial,guide,book,books,paper,papers,study,studies,report',
  'reports,documentation,docs,video,videos,podcast,newsletter,blog,channel,tool,tools,app,apps,software,platform',
  'plugin,extension,library,framework,template,templates,example,examples,checklist,dataset,supplier,suppliers',
  'vendor,vendors,agency,agencies,freelancer,contractor,company,companies,competitor,competitors,alternative',
  'alternatives,price,pricing,cost,costs,fee,fees,salary,rate,rates,budget,review,reviews,comparison,benchmark',
  'case study,case studies,job,jobs,role,roles,internship,grant,funding,investor,investors,recipe,restaurant,hotel',
  'flight,event,conference,meetup',
]
  .join(',')
  .split(',')
  .toSorted((first, second) => second.length - first.length);
const HEAD_NOUN = new RegExp(String.raw`\b${anyPhrase(HEAD_NOUNS, ' ')}\b`, 'g');

/** Without a head noun, what is asked for is named after one of these. */
const ASKED_FOR = new RegExp(
  String.raw`\b${either('find|looking for|look for|search for|get me|need|want|recommend|suggest')}\s+` +
    String.raw`(?:me\s+)?(?:(?:an?|the|some)\s+)?(\p{L}[\p{L}-]{2,})`,
  'iu',
);

const NOISE =
  wordSet(`a an the and or but if then so as of to in on at by for with from into about is are was were be
  been being do does did have has had i me my mine we our you your it its this that these those there here am can could
  would should will shall may please just really very some any get got need want like find look looking search searching
  tell give show help make made thing things stuff okay ok hey now also too much many more most let lets how what who
  whom whose why when where which`);

const ABOUT_ME = wholeWords(
  "for me|i am|i'?m|(?:in )?my situation|in my (?:position|case)|as an?|i work|i'?ve|i have been",
);

/** The apostrophe of "I'm" opens no phrase. */
const QUOTED = /(?:["“]|(?<![\p{L}\p{N}])')([^"”']{3,60})["”']/gu;
/** "iPhone 16", "under 300" */
const NUMBERED = /(?<![\p{L}\p{N}])(\p{L}[\p{L}+-]*)\s(?:\p{Sc}\s?)?\d[\d.,]*(?<=\d)\p{L}*/gu;
const NAME_START = String.raw`(?:(?<=[a-z,;:]\s)|(?<=^\s*\S+\s))`;
const NAMES = new RegExp(String.raw`${NAME_START}(?:[A-Z][\p{L}&.'-]+\s?){1,4}`, 'gu');

export interface QueryPlan {
  head: string;
  /** As they were found. */
  modifiers: string[];
  /** What a good result mentions, in lower case. */
  must: string[];
  queries: string[];
  explanation: string;
}

/** In lower case. Words with a plus, a hash or a dot inside, such as "c++" and "node.js", stay whole. */
function wordsOf(text: string): string[] {
  const spaced = text.toLowerCase().replace(/[^\p{L}\p{N}\s'+#.-]/gu, ' ');
  return splitWords(spaced)
    .map((word) => trimBothOf(word, /[.'-]/))
    .filter(Boolean);
}

/** Without what the person says about themselves. */
function subjectOf(text: string): string {
  return blankOut(text, ABOUT_ME);
}

function headOf(text: string): string {
  const nouns: string[] = collapseSpaces(text).toLowerCase().match(HEAD_NOUN) ?? [];
  const head = HEAD_NOUNS.find((noun) => nouns.includes(noun));
  if (head) return head;
  const asked = ASKED_FOR.exec(text)?.[1]?.toLowerCase() ?? '';
  return NOISE.has(asked) ? '' : asked;
}

function modifiersOf(text: string, head: string): string[] {
  const headWords = wordsOf(head);
  const candidates = [
    ...Array.from(text.matchAll(QUOTED), ([, phrase = '']) => phrase),
    ...Array.from(text.matchAll(NUMBERED), ([phrase, word = '']) =>
      NOISE.has(word.toLowerCase()) ? '' : phrase,
    ),
    ...(text.match(NAMES) ?? []).filter((name) => name.trim().length >= MIN_MODIFIER_CHARS),
    ...wordsOf(subjectOf(text)).filter(
      (word) => word.length >= MIN_MODIFIER_CHARS && !headWords.includes(word),
    ),
  ];
  const found = new Map<string, string>();
  for (const candidate of candidates.map((written) => written.trim())) {
    const key = candidate.toLowerCase();
    if (key && key !== head.toLowerCase() && !NOISE.has(key) && !found.has(key)) found.set(key, candidate);
  }
  return [...found.values()];
}

/** Phrases and names say more than single words, and long words more than short ones. */
function weightOf(modifier: string): number {
  const isPhrase = modifier.includes(' ');
  const isName = /^[A-Z]/.test(modifier);
  return (isPhrase ? 3 : 0) + (isName ? 2 : 0) + Math.min(3, Math.floor(modifier.length / 5));
}

/** Passes over a modifier that says nothing new. */
function chooseModifiers(sorted: readonly string[]): string[] {
  const covered = new Set<string>();
  const chosen: string[] = [];
  for (const modifier of sorted) {
    if (chosen.length >= CHOSEN_MODIFIERS) break;
    const words = wordsOf(modifier);
    if (words.every((word) => covered.has(word))) continue;
    for (const word of words) covered.add(word);
    chosen.push(modifier);
  }
  return chosen;
}

function differentQueries(queries: readonly string[]): string[] {
  const byKey = new Map<string, string>();
  for (const query of queries.map(collapseSpaces)) {
    const key = query.toLowerCase();
    if (key && !byKey.has(key)) byKey.set(key, query);
  }
  return [...byKey.values()];
}

export function buildQueries(text: string): QueryPlan {
  const head = headOf(text);
  const modifiers = modifiersOf(text, head);
  const sorted = modifiers.toSorted((first, second) => weightOf(second) - weightOf(first));
  const chosen = chooseModifiers(sorted);
  const first = (number: number, joint = ' ') => chosen.slice(0, number).join(joint);

  const queries = head
    ? [
        `${first(NAMED_MODIFIERS)} ${head}`,
        `best ${head} ${first(2)}`,
        chosen[0] ? `${chosen[0]} ${head}` : '',
      ]
    : [cutText(collapseSpaces(subjectOf(text)), WHOLE_REQUEST_CHARS), chosen.length > 1 ? first(2) : ''];
  const named = first(NAMED_MODIFIERS, ', ');
  return {
    head,
    modifiers,
    must: [head, ...sorted.slice(0, 2)].filter(Boolean).map((word) => word.toLowerCase()),
    queries: differentQueries(queries),
    explanation: head
      ? `looking for ${head}, about ${named || 'the request'}`
      : `looking for ${named || cutText(text, EXPLANATION_CHARS)}`,
  };
}
