// The model's clean-up at the release. Of a dictation that was cleaned while the user spoke, only the tail is sent.
import { tailBudgetMs, type StreamProgress } from '../../speech/cleanup/budgets.ts';
import { alignPrefixWhy } from '../../speech/cleanup/incremental/align.ts';
import type { EarlyCleanup } from '../../speech/cleanup/incremental/slices.ts';
import { spliceTail, spliceTailParagraphs } from '../../speech/cleanup/incremental/splice.ts';
import {
  decideTail,
  finishTailLocally,
  planTail,
  planTailWhyNot,
  TAIL_BUDGET_MAX_MS,
  type TailPlan,
} from '../../speech/cleanup/incremental/tail.ts';
import { endsWithMark } from '../../speech/cleanup/needs-cleanup.ts';
import type { CleanupTiming } from '../../speech/cleanup/stream/clean-once.ts';
import { streamCorrection } from '../../speech/cleanup/stream/stream-correction.ts';
import { logger } from '../../core/log/logger.ts';
import { takesClosingStop } from '../../language/text/format/short-dictation.ts';
import type { MaskedText } from '../../language/text/literals/protect.ts';
import type { Release } from '../release/release.ts';
import { correctionBudgetMs, raceDeadline } from './deadline.ts';

const log = logger('correction');

export interface Cleaned {
  /** Still masked. */
  text: string;
  /** For the timing record. */
  by: string;
}

/** Why the early clean-up was made for another kind of text than this turned out to be, or null. */
function mismatch({ formatMode, clip, intent, casing }: Release, early: EarlyCleanup): string | null {
  const hasLiterals = intent.literals.length > 0;
  if (formatMode === 'prose' && !!clip.polish === early.polished && !hasLiterals && !casing) return null;
  const traits = [
    formatMode,
    clip.polish && 'polished',
    hasLiterals && 'with literals',
    casing && 'with a casing cue',
  ];
  return `this dictation is ${traits.filter(Boolean).join(', ')} — cleaned whole`;
}

function planFromEarlyCleanup(release: Release, text: string): TailPlan | null {
  const early = release.early.cleaned;
  if (!early) return null;
  const aligned = alignPrefixWhy(early.raw, text);
  const whyNot =
    mismatch(release, early) ??
    (aligned.text === null
      ? aligned.why || 'could not align'
      : planTailWhyNot(early.cleaned, aligned.text, text));
  if (whyNot === null) return planTail(early.cleaned, aligned.text ?? '', text);
  log.info(`${early.raw.length} chars were cleaned while talking but not reused: ${whyNot}`);
  return null;
}

function describeModel({ model, hedged, backupWon }: CleanupTiming): string {
  if (backupWon) return `${model} (hedge won)`;
  return hedged ? `${model} (hedged)` : model;
}

async function raceModel(
  release: Release,
  masked: MaskedText,
  plan: TailPlan | null,
  fallback: string,
): Promise<Cleaned> {
  const { settings, data, clip } = release;
  const request = plan?.tail ?? masked.text;
  const ownBudgetMs = correctionBudgetMs(settings, request, clip.polish);
  const budgetMs =
    plan && !clip.polish ? tailBudgetMs(request, ownBudgetMs, TAIL_BUDGET_MAX_MS) : ownBudgetMs;
  const progress: StreamProgress = { firstTokenAt: null, emittedChars: 0, expectedChars: request.length };
  let streamed = '';
  let by = 'none in time (as spoken)';

  const preview = (token: string) => {
    progress.firstTokenAt ??= Date.now();
    progress.emittedChars += token.length;
    streamed += token;
    release.send('transcript:partial', masked.restore(plan ? spliceTail(plan.keep, streamed) : streamed));
  };
  const ask = async (signal: AbortSignal, neededBy: number) => {
    const context = { ...clip, continuation: plan?.context, neededBy };
    const onAnswer = (timing: CleanupTiming) => (by = describeModel(timing));
    const answer = await streamCorrection(
      settings,
      data.dictionary,
      context,
      request,
      signal,
      preview,
      onAnswer,
    );
    return plan && answer.trim() ? spliceTailParagraphs(plan.keep, answer) : answer;
  };
  const stream = clip.polish ? undefined : { progress, text: request };
  const text = await raceDeadline(budgetMs, fallback, release.signal, ask, stream);
  return { text, by };
}

/** Whether the text goes where sentences end in a stop, and has none. `asSpoken` has its spoken formatting applied. */
export function lacksStop({ formatMode, focus }: Release, asSpoken: string): boolean {
  const isProse = formatMode === 'prose' || formatMode === 'email';
  return isProse && takesClosingStop(focus?.kind) && !endsWithMark(asSpoken);
}

function finishTail(
  release: Release,
  masked: MaskedText,
  plan: TailPlan,
  isUnended: boolean,
): Cleaned | Promise<Cleaned> {
  const { keep, tail } = plan;
  const { local, why } = decideTail(tail, isUnended);
  const withLocalTail = tail
    ? spliceTailParagraphs(keep, finishTailLocally(keep, release.withSpokenFormatting(tail)))
    : keep;
  if (!tail || (local && !release.clip.polish)) {
    log.info(
      `${keep.length} chars were cleaned while talking and ${why} — nothing is requested at the release`,
    );
    return { text: withLocalTail, by: tail ? 'early pass + local tail' : 'early pass' };
  }
  log.info(
    `${keep.length} chars were cleaned while talking — this request is ${tail.length} chars instead of ${masked.text.length}`,
  );
  release.send('transcript:partial', keep);
  return raceModel(release, masked, plan, withLocalTail);
}

/** `asSpoken` is the masked text with its spoken formatting applied. */
export async function cleanByModel(release: Release, masked: MaskedText, asSpoken: string): Promise<Cleaned> {
  const plan = planFromEarlyCleanup(release, masked.text);
  return plan
    ? finishTail(release, masked, plan, lacksStop(release, asSpoken))
    : raceModel(release, masked, null, asSpoken);
}
