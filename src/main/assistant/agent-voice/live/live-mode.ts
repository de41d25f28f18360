// Live mode: each sentence said to the agent first runs as quick actions, some while it is still being spoken.
// The agent gets only what is left, and the microphone opens again.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { MINUTE_MS, type Timer } from '../../../../shared/basics/time.ts';
import type { ActionPlan, ActionResult } from '../../../../shared/commands/action-plan.ts';
import { joined, said, type Sayable } from '../../../../shared/language/said.ts';
import { logger } from '../../../core/log/logger.ts';
import { getFocusContext } from '../../../core/win32/focus.ts';
import { type CommandContext, commandContext } from '../../commands/recognise/context.ts';
import { describeOutcome, failureLine } from '../../commands/run/run-action.ts';
import { doneText } from '../../commands/tables/done-texts.ts';
import { agentTask, joinSteps, type ParseAction, realtimeDecision, splitSteps } from './decision.ts';
import { isRealtimeStart, isRealtimeStop } from './phrases.ts';

const log = logger('realtime');

const REALTIME_IDLE_MS = 2 * MINUTE_MS;
const OFF_LINE_MS = 2500;
const ENDS_A_STEP = /[.!?,;؟،]$/;

export interface LiveHooks {
  /** Opens the agent's microphone unless it is open. False when it may not be. */
  listen(): boolean;
  /** Closes the microphone that is open for live mode. */
  stopListening(): void;
  parse: ParseAction;
  run(plan: ActionPlan): Promise<ActionResult>;
  /** Puts a sentence into the history, with what was done of it. */
  keep(sentence: string, done: readonly ActionPlan[]): void;
  agent(task: string, spokenLanguage?: string): Promise<unknown>;
  /** The agent card's hearing line; the empty text clears it. */
  say(text: Sayable): void;
  changed(on: boolean): void;
}

/** From one start to the next start or stop. Work that finds its session replaced ends quietly. */
interface Session {
  hooks: LiveHooks;
  /** What has run of the sentence that is still being spoken. */
  early: { plans: ActionPlan[]; steps: number };
  earlyWork: Promise<void>;
}

let installed: LiveHooks | undefined;
let current: Session | undefined;
/** The idle stop while on; the clearing of the hearing line after a stop. */
let timer: Timer | undefined;

function later(ms: number, action: () => void): void {
  clearTimeout(timer);
  timer = setTimeout(action, ms).unref();
}

function armIdle(): void {
  later(REALTIME_IDLE_MS, () => stopRealtime('two minutes with nothing said'));
}

export function configureRealtime(hooks: LiveHooks): void {
  clearTimeout(timer);
  installed = hooks;
  current = undefined;
}

export function realtimeOn(): boolean {
  return current !== undefined;
}

/** What cannot be heard is not on. Whoever refused the microphone has said why. */
function listenOn(session: Session): void {
  if (session.hooks.listen() || session !== current) return;
  current = undefined;
  clearTimeout(timer);
  log.info('off — the microphone may not be opened');
  session.hooks.changed(false);
  session.hooks.say('');
}

export function startRealtime(reason: string): void {
  if (!installed) return;
  if (!current) log.info(`on — ${reason}`);
  current = { hooks: installed, early: { plans: [], steps: 0 }, earlyWork: Promise.resolve() };
  installed.changed(true);
  installed.say(said('Live: say what to do'));
  armIdle();
  listenOn(current);
}

export function stopRealtime(reason: string): void {
  if (!current) return;
  const { hooks } = current;
  current = undefined;
  log.info(`off — ${reason}`);
  hooks.changed(false);
  hooks.say(said('Live voice off'));
  hooks.stopListening();
  later(OFF_LINE_MS, () => hooks.say(''));
}

/** For a clip that held no words. */
export function rearmRealtime(): void {
  if (current) listenOn(current);
}

async function contextInFront(): Promise<CommandContext> {
  return commandContext(await getFocusContext().catch(() => null));
}

const shownLabel = ({ label, words }: ActionPlan) => (words ? doneText(words) : label);

function hearingLine(done: readonly ActionPlan[], ...more: Sayable[]): Sayable {
  return joined([...done.map(shownLabel), ...more], ' · ');
}

async function runPlan({ hooks }: Session, plan: ActionPlan, logPrefix = ''): Promise<ActionResult> {
  const { label, kind } = plan;
  const failure = (error: unknown) => ({
    ok: false,
    label,
    kind,
    completed: 0,
    ms: 0,
    error: errorMessage(error),
  });
  const result = await hooks.run(plan).catch(failure);
  log.info(logPrefix + describeOutcome(result, label));
  return result;
}

async function runFinishedSteps(session: Session, text: string): Promise<void> {
  if (session !== current || !text || isRealtimeStop(text)) return;
  const { hooks, early } = session;
  const steps = splitSteps(text);
  const waiting = (ENDS_A_STEP.test(text) ? steps : steps.slice(0, -1)).slice(early.steps);
  if (waiting.length === 0) return;
  const context = await contextInFront();
  for (const step of waiting) {
    const { plans, rest } = realtimeDecision(step, context, hooks.parse);
    if (plans.length === 0 || rest) return;
    for (const plan of plans) {
      // A step that fails is tried again with the finished sentence.
      if (session !== current || !(await runPlan(session, plan, 'early ')).ok) return;
      early.plans.push(plan);
    }
    early.steps++;
    if (session === current) hooks.say(hearingLine(early.plans, said('listening')));
  }
}

/** Takes the running text of the sentence that is being spoken. */
export function realtimePartial(text: string): void {
  const session = current;
  if (!session) return;
  session.earlyWork = session.earlyWork
    .then(() => runFinishedSteps(session, text.trim()))
    .catch((error: unknown) => log.warn('an early step failed:', error));
}

function handToAgent(
  session: Session,
  task: string,
  done: readonly ActionPlan[],
  spokenLanguage?: string,
): void {
  log.info(`handed to the agent: ${task.length} chars`);
  session.hooks.say(done.length > 0 ? hearingLine(done, said('working on the rest')) : said('Working on it'));
  session.hooks.agent(task, spokenLanguage).catch(() => {
    if (session === current) session.hooks.say(said('The task could not be started'));
  });
}

function takeEarly(session: Session): Session['early'] {
  const { early } = session;
  session.early = { plans: [], steps: 0 };
  return early;
}

async function runSentence(session: Session, sentence: string, spokenLanguage?: string): Promise<void> {
  await session.earlyWork;
  const { plans: done, steps: stepsRun } = takeEarly(session);
  const left = stepsRun > 0 ? joinSteps(splitSteps(sentence).slice(stepsRun)) : sentence;
  const context = await contextInFront();
  if (session !== current) return;

  const { plans, rest, stop } = realtimeDecision(left, context, session.hooks.parse);
  if (stop) return stopRealtime('asked to stop');
  let failure: ActionResult | undefined;
  for (const plan of plans) {
    const result = await runPlan(session, plan);
    if (result.ok) done.push(plan);
    else failure = result;
    if (failure || session !== current) break;
  }
  if (done.length > 0) session.hooks.keep(sentence, done);
  if (session !== current) return;
  if (failure) return session.hooks.say(hearingLine(done, failureLine(failure)));
  const task = agentTask({ rest, done: done.map(({ label }) => label) });
  if (task) handToAgent(session, task, done, spokenLanguage);
  else session.hooks.say(done.length > 0 ? hearingLine(done) : said("I didn't catch an action in that"));
}

/** Takes a finished sentence. False leaves it to be routed as usual. */
export async function handleRealtime(sentence: string, spokenLanguage?: string): Promise<boolean> {
  const session = current;
  if (!session) {
    if (isRealtimeStart(sentence)) startRealtime('asked for by voice');
    return realtimeOn();
  }
  if (isRealtimeStop(sentence)) {
    stopRealtime('asked to stop');
    return true;
  }
  armIdle();
  await runSentence(session, sentence, spokenLanguage);
  if (session === current) listenOn(session);
  return true;
}
