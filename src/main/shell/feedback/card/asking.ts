// Watches dictations and runs, and opens the feedback card when the rules say that it may ask.
import type { AgentDesk } from '../../../../shared/agent/run.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { MINUTE_MS, type Timer } from '../../../../shared/basics/time.ts';
import {
  BUSY_REASON,
  decideAsk,
  markAsked,
  markNever,
  markSent,
  noteAskEvent,
  readAskState,
  runOutcomeOf,
  type AskEvent,
} from '../../../../shared/feedback/feedback-ask.ts';
import {
  isRunTrigger,
  type FeedbackFeature,
  type FeedbackTrigger,
} from '../../../../shared/feedback/report.ts';
import { cutWithEllipsis } from '../../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { toolFailureRollup } from '../../../../shared/telemetry/step-failures.ts';
import { collectingNow } from '../../../core/account/api-call.ts';
import { feedbackBusy } from '../../../core/lifecycle/activity.ts';
import { logger } from '../../../core/log/logger.ts';
import { usesLocalApi } from '../../../core/net/addresses.ts';
import { mainWindow } from '../../../core/windows/main-window.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { KeptState } from '../../../core/store/kept-state.ts';
import { getFieldInfo } from '../../../core/win32/focus.ts';
import { focusedOwnWindow } from '../../delivery/own-field.ts';
import { liveness } from '../../hotkeys/hook/liveness.ts';
import { covers, coversOnScreen, isCardOpen, presentCard, type EndedRun } from './card-window.ts';

const log = logger('feedback');

const SETTLE_MS = 2500;
const RETRY_MS = 20_000;
const RETRY_FOR_MS = 5 * MINUTE_MS;
const TICK_MS = 30 * MINUTE_MS;
const READING_MS = MINUTE_MS;
const WRITING_MS = MINUTE_MS;
const TASK_CHARS = 120;
const MAX_SEEN_RUNS = 200;

type Occasion = AskEvent & { run?: EndedRun };

const askState = new KeptState('feedback-ask.json', readAskState);
const seenRuns = new Set<string>();
/** One for each kind of event, so that the dictation which kept a failed run waiting does not also cancel its ask. */
const pending = new Map<AskEvent['kind'], Timer>();
let askedThisSession = false;
let lastFeature: FeedbackFeature | undefined;
let ticks: Timer | undefined;

export function lastUsedFeature(): FeedbackFeature | undefined {
  return lastFeature;
}

export function noteFeedbackSent(): void {
  askState.note((state) => markSent(state, Date.now()));
}

export function neverAskAgain(): void {
  askState.note(markNever);
}

function askNow(trigger: FeedbackTrigger, run: EndedRun | undefined): void {
  // A new show would wipe what the user is writing on an open card.
  if (!collectingNow().events || isCardOpen() || askedThisSession) return;
  askedThisSession = true;
  askState.note((state) => markAsked(state, trigger, Date.now()));
  log.info(`asking (${trigger})`);
  presentCard(trigger, { automatic: true, run: isRunTrigger(trigger) ? run : undefined });
}

/** The welcome's first job is a run like any other, and the card would cover the welcome's buttons. */
function isInWelcome(): boolean {
  const { done, slide } = getSettings().onboarding;
  return !done && slide !== undefined;
}

/** Nothing may open by itself over the buttons of a page that is in use, nor over the field that has the keyboard. */
async function isInTheWay(): Promise<boolean> {
  const own = focusedOwnWindow();
  if (own) return covers(own.bounds());
  const field = await getFieldInfo().catch(() => null);
  // Where the system does not tell of its fields, a key that was pressed does.
  if (!field) return Date.now() - liveness.lastKeyDownAt < WRITING_MS;
  return (field.editable ?? field.hasCaret) && (!field.rect || coversOnScreen(field.rect));
}

/** The answer stands in the window, and has only just come. */
function isReading(msAgo: number): boolean {
  return msAgo < READING_MS && mainWindow()?.isFocused() === true;
}

async function decide(occasion: Occasion, firstAttempt = Date.now()): Promise<void> {
  // Nobody would read the answer.
  if (usesLocalApi()) return;
  const now = Date.now();
  const busy = feedbackBusy() || isInWelcome() || isReading(now - firstAttempt);
  const state = orElse(() => askState.current, null);
  if (!state) return;
  const decision = decideAsk(state, occasion, { now, busy, askedThisSession });
  if (!decision.ask && decision.reason !== BUSY_REASON) return;
  if (decision.ask && !(await isInTheWay())) askNow(decision.trigger, occasion.run);
  else if (now - firstAttempt < RETRY_FOR_MS) decideIn(RETRY_MS, occasion, firstAttempt);
}

function decideIn(ms: number, occasion: Occasion, firstAttempt?: number): void {
  clearTimeout(pending.get(occasion.kind));
  pending.set(occasion.kind, setTimeout(() => void decide(occasion, firstAttempt), ms).unref());
}

function noteActivity(feature: FeedbackFeature, occasion: Occasion): void {
  lastFeature = feature;
  askState.note((state) => noteAskEvent(state, occasion, Date.now()));
  decideIn(SETTLE_MS, occasion);
}

/** After each dictation that gave some text. One made into the card itself does not count. */
export function noteDictationForFeedback(): void {
  if (!isCardOpen()) noteActivity('dictation', { kind: 'dictation' });
}

export function watchRuns({ runs }: AgentDesk): void {
  for (const run of runs) {
    const outcome = runOutcomeOf(run);
    if (!outcome || seenRuns.has(run.id)) continue;
    seenRuns.add(run.id);
    for (const oldest of [...seenRuns].slice(0, -MAX_SEEN_RUNS)) seenRuns.delete(oldest);
    // Nobody was watching a routine's run.
    if (run.taskId) continue;
    const failureCodes = toolFailureRollup(run.steps).map(({ tool, code }) => `${tool}:${code}`);
    const task = cutWithEllipsis(collapseSpaces(run.task), TASK_CHARS);
    noteActivity('agent', { kind: 'run', outcome, run: { id: run.id, task, outcome, failureCodes } });
  }
}

export function startAsking(): void {
  ticks ??= setInterval(() => void decide({ kind: 'tick' }), TICK_MS).unref();
}

export function stopAsking(): void {
  for (const timer of [ticks, ...pending.values()]) clearTimeout(timer);
  pending.clear();
  seenRuns.clear();
  ticks = undefined;
  lastFeature = undefined;
  askedThisSession = false;
}
