// Turns a question into searches, by rules.
import { normalizeForMatch } from '../../../../shared/language/arabic.ts';
import { CONTENT_KINDS, type NodeKind } from '../graph/vocabulary.ts';
import { nameCandidates } from '../links/names.ts';
import { arabicParts } from '../question/arabic-phrases.ts';
import { type DateRange, periodIn } from '../question/date-range.ts';
import { asksOfPlans } from '../question/plans.ts';
import { intentsOf } from '../question/intents.ts';
import { looksHard } from '../question/services.ts';
import { HARD_BUDGET, NORMAL_BUDGET } from './budget.ts';
import { namedApp, namedKinds, searchText } from './plan-words.ts';
import type { RetrievalPlan, RetrievalSlice } from './records.ts';

const DEFAULT_K = 8;

/** Nothing makes summaries yet, so they are not looked for unasked. */
const DEFAULT_KINDS: readonly NodeKind[] = CONTENT_KINDS.filter((kind) => kind !== 'rollup');
/** What is written in another program. */
const KINDS_IN_APPS: readonly NodeKind[] = ['dictation', 'run'];

const OWN_WORDS =
  /\b(?:i|me)\b[^?]{0,20}\b(?:say|said|tell|told|typed?|write|wrote|asked|ask|(?:dictat|promis)\w*)\b/i;
const OWN_WORDS_AR = arabicParts('قلت', 'كتبت', 'وعدت');

function kindsFor(question: string, also: readonly (NodeKind | false)[]): NodeKind[] {
  const named = namedKinds(question);
  const kinds = new Set(named.length > 0 ? named : DEFAULT_KINDS);
  for (const kind of also) if (kind) kinds.add(kind);
  return [...kinds];
}

/** `rest` is the question without its period. */
function slicesFor(
  question: string,
  rest: string,
  { kinds, period, k }: { kinds: NodeKind[]; period: DateRange | null; k: number },
): RetrievalSlice[] {
  const slice: RetrievalSlice = {
    kinds,
    query: searchText(rest),
    from: period?.from ?? null,
    to: period?.to ?? null,
    app: null,
    meeting: null,
    k,
  };
  const app = namedApp(question);
  if (!app) return [slice];
  const inApps = kinds.filter((kind) => KINDS_IN_APPS.includes(kind));
  const searched = inApps.length > 0 ? inApps : [...KINDS_IN_APPS];
  return [{ ...slice, kinds: searched, app, k: Math.min(DEFAULT_K, k) }, slice];
}

export function rulePlan(question: string, now: Date, hard = looksHard(question)): RetrievalPlan {
  const found = periodIn(question, now);
  const period = found?.range ?? null;
  const intents = intentsOf(question);
  const { k } = hard ? HARD_BUDGET : NORMAL_BUDGET;
  // A meeting to come is known by its reminder.
  const isOfPlans = asksOfPlans(question) || (period !== null && period.from > now.getTime());
  const also = [intents.tasks && 'commitment', isOfPlans && 'reminder'] as const;
  const kinds = kindsFor(question, also);
  return {
    slices: slicesFor(question, found?.rest ?? question, { kinds, period, k }),
    hops: 1,
    hard,
    names: nameCandidates(question),
    mine: intents.mine && (OWN_WORDS.test(question) || OWN_WORDS_AR.test(normalizeForMatch(question))),
  };
}
