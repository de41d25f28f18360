// Whether a request is planned first or acted on directly.
import { wholeWords } from '../../../../shared/text/phrases.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { classify, formatClassification, type AskOneWord, type RequestShape } from './classify.ts';
import { meaningfulWords } from './fillers.ts';
import { givesOrder, WANTS_ACTION_VERDICT } from './rules.ts';

const JUDGE_TIMEOUT_MS = 2000;
const PLAN_AT_WORDS = 45;
const MIN_SEQUENCE_WORDS = 8;
const MIN_LONG_WORK_WORDS = 10;

export type PlanKind = 'unattended' | 'numbered' | 'sequence' | 'long-work' | 'length' | 'none';

export interface Judgement {
  mode: 'plan' | 'direct';
  classification: RequestShape;
  why: string;
  /** Only for a "multi" request that was not sent on as a follow-up. */
  planKind?: PlanKind;
}

export interface JudgeOptions {
  ask?: AskOneWord;
  signal?: AbortSignal;
  unattended?: boolean;
  /** The request continues an earlier conversation. */
  followUp?: boolean;
}

const FIRST_ITEM = String.raw`(?:^|\s)(?:1[.)]|first,?)\s`;
const SECOND_ITEM = String.raw`(?:2[.)]|second,?|then)\s`;
const NUMBERED = new RegExp(`${FIRST_ITEM}.+${SECOND_ITEM}`, 'is');
const SEQUENCE = wholeWords(
  'then|after that|afterwards|and also|as well as|followed by|once that|once it|finally|every|each|all of|step by step',
);
const LONG_WORK = wholeWords(
  'research|compare|report|analy[sz]e|audit|migrate|set up|build|organi[sz]e',
  'tutorial|record|campaign|outreach|clean up|go through',
);

function needsPlan(request: string, unattended = false): { plan: boolean; why: string; kind: PlanKind } {
  const text = request.trim();
  const words = splitWords(text).length;
  const planned = (kind: PlanKind, why: string) => ({ plan: true, why, kind });
  if (unattended) return planned('unattended', 'nobody is watching, so the steps are written down first');
  if (NUMBERED.test(text)) return planned('numbered', 'the request lists its own steps');
  if (words >= MIN_SEQUENCE_WORDS && SEQUENCE.test(text))
    return planned('sequence', 'the request is a sequence');
  if (words >= MIN_LONG_WORK_WORDS && LONG_WORK.test(text))
    return planned('long-work', 'the request is long work');
  const meaningful = meaningfulWords(text);
  if (meaningful >= PLAN_AT_WORDS) return planned('length', `the request is ${meaningful} words`);
  return { plan: false, why: 'short enough to act on directly', kind: 'none' };
}

/** A model could only say whether words are wanted. An order is work, whichever it is, so nobody is asked about one. */
async function shapeOf(request: string, { ask, signal }: JudgeOptions): Promise<RequestShape> {
  const isOrder = givesOrder(request);
  const shape = await classify(request, {
    ask: isOrder ? undefined : ask,
    signal,
    timeoutMs: JUDGE_TIMEOUT_MS,
  });
  return isOrder && shape.rule === 'model-unavailable' ? { ...shape, ...WANTS_ACTION_VERDICT } : shape;
}

export async function judge(request: string, options: JudgeOptions = {}): Promise<Judgement> {
  const { unattended, followUp } = options;
  const classification = await shapeOf(request, options);
  if (classification.shape !== 'multi')
    return { mode: 'direct', classification, why: `classified ${classification.shape}` };
  if (followUp && !unattended) {
    return { mode: 'direct', classification, why: 'a follow-up in a conversation — acting on it directly' };
  }
  const { plan, why, kind } = needsPlan(request, unattended);
  return { mode: plan ? 'plan' : 'direct', classification, why, planKind: kind };
}

export function describeJudgement({ classification, mode, why }: Judgement): string {
  return `${formatClassification(classification)} → ${mode} (${why})`;
}
