// Finds a command at the end of a longer dictation: "write the summary and then open Slack".
import type { ActionPlan } from '../../../../shared/commands/action-plan.ts';
import { either } from '../../../../shared/text/phrases.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import type { CommandContext } from './context.ts';
import { withMarksInPlace } from '../../../language/text/format/said-marks.ts';
import { callsSomebody, continuesSentence } from '../../../language/text/cues/last-request.ts';
import { matchCommandAtEnd } from './match-command.ts';
import { asksSomething, endsInIntention, plainlyOpens, runsOnFromIntention } from './prepare.ts';

const MAX_CLAUSES = 25;
const BARE_TRAILING_WORDS = 4;

const CONNECTOR = either('and then|and now|then|and');
const CLAUSE_SPLIT = new RegExp(String.raw`[.,;!?]\s+|\s${CONNECTOR}\s+|\n+`, 'gi');
/** "Write the summary and then open Slack": they part the two as a pause does. */
const NEXT_STEP = /\s(?:and\s+)?(?:then|now)\s+$/i;
const TRAILING_LEAD = new RegExp(String.raw`^(?:${CONNECTOR}|so|now|okay|ok|please)\b[\s,]*`, 'i');
const TRAILING_CONNECTOR = new RegExp(String.raw`(?:[.,;!?]|\b${CONNECTOR})$`, 'i');
/** What a recogniser sometimes adds after the last word, such as " .com". */
const STRAY_FRAGMENT = /\s\.[a-z][a-z.\s]{0,20}$/i;

/** The only keys that may follow dictated text. */
const TRAILING_SHORTCUT = /^(?:send|submit|escape)/i;
/** The only commands that are believed with no pause or connector before them. */
const BARE_TRAILING = ['Sent', 'Escape'];

interface Candidate {
  at: number;
  bare: boolean;
}

function trailingCandidates(text: string): Candidate[] {
  const clauses = [...text.matchAll(CLAUSE_SPLIT)]
    .map((match) => match.index + match[0].length)
    .slice(-MAX_CLAUSES);
  const lastWords = [...text.matchAll(/\s(?=\S)/g)].slice(-BARE_TRAILING_WORDS).map(({ index }) => index + 1);
  return [
    ...clauses.map((at) => ({ at, bare: false })),
    ...lastWords
      .filter((at) => !clauses.includes(at))
      .map((at) => ({ at, bare: true }))
      .toReversed(),
  ];
}

/** After a mere "and" these go on with the sentence: "ask him to go home and search for the key". */
const NOT_AFTER_AND = wordSet('search seek media');

function mayTrail({ kind, label }: ActionPlan, head: string, phrase: string, bare: boolean): boolean {
  if (NOT_AFTER_AND.has(kind) && /\sand\s+$/i.test(head)) return false;
  // A send has rules of its own.
  if (kind === 'submit') return false;
  if (kind === 'shortcut' && !TRAILING_SHORTCUT.test(label)) return false;
  // These words are cut off before anything is tried, so they are not typed after all when nothing opens.
  if (kind === 'open' && !plainlyOpens(phrase)) return false;
  return !bare || BARE_TRAILING.includes(label);
}

export function matchTrailingCommand(utterance: string, context: CommandContext): ActionPlan | null {
  const said = utterance.trim().replace(STRAY_FRAGMENT, '').trim();
  const text = withMarksInPlace(said);
  for (const { at, bare } of trailingCandidates(text)) {
    const head = text.slice(0, at);
    const phrase = said.slice(at).trim().replace(TRAILING_LEAD, '');
    if (!phrase || endsInIntention(head) || callsSomebody(head)) continue;
    if (bare && (runsOnFromIntention(head) || asksSomething(text) || splitWords(phrase).length < 2)) continue;
    const precedingText = said.slice(0, at).trimEnd().replace(TRAILING_CONNECTOR, '').trimEnd();
    // "Open Chrome, then open Slack" holds nothing to type.
    if (plainlyOpens(precedingText)) continue;
    const plan = matchCommandAtEnd(phrase, context);
    if (!plan || !mayTrail(plan, head, phrase, bare)) continue;
    // "Save this to my notes" can only be about the words before it.
    if (plan.kind !== 'note' && continuesSentence(head.replace(NEXT_STEP, ', '))) continue;
    return { ...plan, precedingText, reason: `${plan.reason} (trailing)` };
  }
  return null;
}
