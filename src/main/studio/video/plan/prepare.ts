// Every storyboard passes here before it is shown, saved or rendered: checked, reworded, and laid on frames.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { roundTo } from '../../../../shared/basics/numbers.ts';
import { asRecord, parseJson } from '../../../../shared/basics/records.ts';
import type { Fact } from '../../../../shared/video/fact.ts';
import type { Storyboard } from '../../../../shared/video/storyboard.ts';
import type { Timeline } from '../../../../shared/video/timeline.ts';
import { logger } from '../../../core/log/logger.ts';
import { runValidators, type ValidatorOptions, type ValidatorResult } from '../checks/validators.ts';
import { applyRewrites, type RewriteRequest } from '../checks/wording.ts';
import { bannedWords } from '../brand/brand-kit.ts';
import { CAPS, defaultAsk, TEMPERATURE, type Ask } from '../model/ask.ts';
import { microfixSystem } from '../model/prompts.ts';
import { BudgetError, meter, noteValidator, type Telemetry } from '../model/telemetry.ts';
import type { Issue } from '../storyboard/issue.ts';
import { fitTimeline, timelineSeconds, type FitOptions } from '../timing/fit-timeline.ts';
import { requestedSeconds } from '../timing/requested-length.ts';
import { leftOut } from './left-out.ts';
import { rearranged } from './rearranged.ts';

const log = logger('video');

const MAX_MICRO_FIXES = 12;
/** A shorter video than this share of its plan was planned too long. */
const KEPT_SHARE = 0.9;
const KEPT_STEP_SEC = 5;

/** Without `banned`, the brand kit's words to avoid are held to. */
export interface PrepareOptions extends ValidatorOptions, FitOptions {
  telemetry?: Telemetry;
}

export interface ModelOptions {
  ask?: Ask;
  signal?: AbortSignal;
}

export interface Prepared {
  storyboard: Storyboard;
  timeline: Timeline;
  issues: Issue[];
  /** The rewrites that were dealt with. */
  rewrites: RewriteRequest[];
  /** What was planned and is not shown. */
  leftOut: string[];
  /** What was moved or added. */
  rearranged: string[];
}

function runChecks(
  storyboard: Storyboard,
  facts: readonly Fact[],
  { request, brand, banned = bannedWords(brand) }: PrepareOptions,
): ValidatorResult {
  return runValidators(storyboard, facts, { request, banned });
}

/** When the user named no length, the material decides it, and the plan is set to what came out. */
function keepWhatThereIs(
  storyboard: Storyboard,
  timeline: Timeline,
): Pick<Prepared, 'storyboard' | 'timeline'> {
  const { meta } = storyboard;
  const { target_sec } = meta;
  const seconds = timelineSeconds(timeline);
  if (seconds >= KEPT_SHARE * target_sec) {
    const longer = Math.max(target_sec, Math.round(seconds));
    return { storyboard: { ...storyboard, meta: { ...meta, target_sec: longer } }, timeline };
  }
  const kept = Math.max(KEPT_STEP_SEC, Math.round(seconds / KEPT_STEP_SEC) * KEPT_STEP_SEC);
  const notes = timeline.notes.filter((note) => !note.startsWith('shorter than the'));
  notes.push(`kept it to ${kept}s: that is what the material supports (planned ${target_sec}s)`);
  return {
    storyboard: { ...storyboard, meta: { ...meta, target_sec: kept } },
    timeline: { ...timeline, notes },
  };
}

/** Rewords by rule, and looks at the numbers again: a cut may leave "five" of "five million". */
function rewordByRule(
  checked: ValidatorResult,
  facts: readonly Fact[],
  options: PrepareOptions,
): ValidatorResult {
  const { rewrites, issues } = checked;
  if (rewrites.length === 0) return checked;
  const again = runChecks(applyRewrites(checked.storyboard, rewrites), facts, options);
  const known = new Set(issues.map(({ message }) => message));
  const fresh = again.issues.filter(({ check, message }) => check !== 4 && !known.has(message));
  return { storyboard: again.storyboard, rewrites, issues: [...issues, ...fresh] };
}

/** Makes no model call. `given` stays as it was. */
export function prepare(given: Storyboard, facts: readonly Fact[], options: PrepareOptions): Prepared {
  const checked = rewordByRule(runChecks(given, facts, options), facts, options);
  const { storyboard: reworded } = checked;
  const { length_asked = Boolean(requestedSeconds(options.request ?? '')) } = reworded.meta;
  const fitted = fitTimeline({ ...reworded, meta: { ...reworded.meta, length_asked } }, options);
  const { storyboard, timeline } = length_asked
    ? { storyboard: reworded, timeline: fitted }
    : keepWhatThereIs(reworded, fitted);
  const timing = timeline.notes.map((message): Issue => ({ check: 10, message, fixed: true }));
  const issues = [...checked.issues, ...timing];
  for (const { check } of issues) noteValidator(options.telemetry, check);
  if (options.telemetry) options.telemetry.finalSec = roundTo(timelineSeconds(timeline), 1);
  const { rewrites } = checked;
  return {
    storyboard,
    timeline,
    issues,
    rewrites,
    leftOut: leftOut(given, storyboard, timeline, rewrites),
    rearranged: rearranged(given.scenes, storyboard.scenes),
  };
}

/** New texts by the rewrites' keys; none when the model cannot be asked or answers badly. */
async function microFix(
  rewrites: readonly RewriteRequest[],
  { ask = defaultAsk, signal, telemetry }: ModelOptions & Pick<PrepareOptions, 'telemetry'>,
): Promise<Map<string, string>> {
  const texts = new Map<string, string>();
  if (rewrites.length === 0) return texts;
  const lines = rewrites
    .slice(0, MAX_MICRO_FIXES)
    .map(({ key, max, text }) => `${key}|${max}|${text.replace(/[\r\n|]+/g, ' ')}`);
  try {
    const reply = await meter(telemetry, 'microfix', () =>
      ask({
        system: microfixSystem(),
        user: ['REWRITE:', ...lines].join('\n'),
        json: true,
        maxTokens: CAPS.microfix,
        temperature: TEMPERATURE.microfix,
        label: 'video.microfix',
        signal,
      }),
    );
    if (!reply.ok) return texts;
    const answer = parseJson(reply.text);
    if (answer === undefined) throw new Error('the answer was not JSON');
    for (const [key, text] of Object.entries(asRecord(asRecord(answer).r)))
      if (typeof text === 'string') texts.set(key, text);
  } catch (error) {
    if (!(error instanceof BudgetError)) log.warn(`micro-fix failed: ${errorMessage(error)}`);
  }
  return texts;
}

/** As `prepare`, but a model may reword what breaks a limit first. */
export async function fixText(
  given: Storyboard,
  facts: readonly Fact[],
  options: PrepareOptions & ModelOptions,
): Promise<Prepared> {
  const checked = runChecks(given, facts, options);
  const answers = await microFix(checked.rewrites, options);
  const storyboard = applyRewrites(checked.storyboard, checked.rewrites, answers);
  const prepared = prepare(storyboard, facts, options);
  return {
    ...prepared,
    issues: [...checked.issues, ...prepared.issues.filter(({ check }) => check === 10)],
    rewrites: checked.rewrites,
    leftOut: leftOut(given, prepared.storyboard, prepared.timeline, checked.rewrites),
    rearranged: rearranged(given.scenes, prepared.storyboard.scenes),
  };
}
