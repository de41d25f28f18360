// Each run has a desk that remembers whether it may use the person's mouse, keyboard and screen, and how to ask.
import { randomUUID } from 'node:crypto';
import type { ConfirmCard } from '../../../../shared/agent/confirm-card.ts';
import type { AgentRun, AgentScreenUse } from '../../../../shared/agent/run.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { foregroundPreApproved, type ForegroundChoice } from '../surfaces/foreground.ts';
import { backgroundLockFor, isBackgroundTool } from '../surfaces/tool-surfaces.ts';
import { backgroundWork, type BackgroundWork } from './background-work.ts';
import { openLease, type LeaseSet } from './leases.ts';
import { activity, awaitScreenTurn } from './screen-gate.ts';

const PAUSE_WAIT_MS = 90 * SECOND_MS;
const PRESENT_WAIT_MS = 15 * SECOND_MS;
const AWAY_WAIT_MS = 10 * MINUTE_MS;
const AWAY_WAIT_UNATTENDED_MS = 30 * MINUTE_MS;
const SECONDS_PER_STEP = 5;

const NOW_QUESTION = 'I need your screen for one step — now or later?';
const NOW_DETAIL =
  'The next step needs your mouse, keyboard and screen. Choose Now and it happens straight away — your own input keeps working and nothing waits on it. Otherwise it waits and the job carries on with what does not need your screen.';
const SCREEN_DETAIL =
  "This step needs a desktop app with no other way in, so it uses your mouse and keyboard. It starts when you pause typing. Choose Don't and the job carries on with everything that does not need your screen.";

/** What the model is told when the answer is "busy", and when it is "later". */
export const FOREGROUND_BUSY =
  'NOT RUN: the person is using their keyboard and screen right now, and this step needs them; it was not taken from them. Do not retry it now. Carry on with anything that does not need their screen — files, Office, mail, connectors, their browser in a background tab — or finish and say plainly which step is waiting for their screen.';
export const FOREGROUND_LATER =
  "NOT RUN: the user's screen is not available for this right now (they said later). Do not retry it now. Carry on with anything that does not need their screen — files, the background browser, integrations — or finish and say plainly which step is waiting for their screen.";

export type Clearance = 'go' | 'later' | 'busy';
/** Merges a patch into the run's view. */
export type Publish = (patch: Partial<AgentRun>) => void;
type Ask = (card: ConfirmCard) => Promise<boolean>;

export interface DeskRun extends ForegroundChoice {
  id: string;
  label: string;
  signal: AbortSignal;
  requestConfirm?: Ask;
  /** Used in place of the current settings. */
  work?: BackgroundWork;
}

export interface ScreenDesk {
  readonly lease: LeaseSet;
  readonly label: string;
  readonly signal: AbortSignal;
  readonly background: boolean;
  readonly awayOnly: boolean;
  readonly unattended: boolean;
  /** Absent when nobody can be asked. */
  readonly ask: Ask | undefined;
  readonly preApproved: boolean;
  /** The person said yes to a screen question, which holds for the rest of the run. */
  grantedThisRun: boolean;
  /** The run may use the machine now without asking. */
  foregroundCleared: boolean;
  screen: AgentScreenUse;
}

export function deskForRun(run: DeskRun): ScreenDesk {
  const { background, awayOnly, alwaysAllowed = false } = run.work ?? backgroundWork();
  const preApproved =
    alwaysAllowed || (background ? run.foreground === 'approved' : foregroundPreApproved(run));
  return {
    lease: openLease(run.id, run.label, run.signal),
    label: run.label,
    signal: run.signal,
    background,
    awayOnly: background && awayOnly,
    unattended: run.unattended === true,
    ask: run.unattended ? undefined : run.requestConfirm,
    preApproved,
    grantedThisRun: false,
    foregroundCleared: preApproved,
    screen: 'background',
  };
}

function screenSecondsFor(steps: number): number {
  const estimate = Math.max(1, Math.round(steps)) * SECONDS_PER_STEP;
  return [10, 20, 30].find((seconds) => seconds >= estimate) ?? 60;
}

function screenQuestion(seconds: number): string {
  return `Can I use the screen for about ${seconds >= 60 ? 'a minute' : `${seconds} seconds`}?`;
}

/** Gets leave to use the machine. `steps` is how many of the batch's steps need it. */
export async function clearForeground(
  desk: ScreenDesk,
  publish: Publish,
  { steps = 1 } = {},
): Promise<Clearance> {
  if (desk.foregroundCleared) return 'go';
  if (!desk.background) return clearInForeground(desk, publish);

  if (desk.awayOnly || !desk.ask) {
    const away = await waitUntilAway(desk, publish);
    if (away) return away;
  }
  const title = screenQuestion(screenSecondsFor(steps));
  const card = {
    id: randomUUID(),
    title,
    detail: SCREEN_DETAIL,
    confirmLabel: 'Use the screen',
    automatic: false,
  };
  markScreen(desk, publish, 'asking-screen', { phase: 'confirm', status: title, confirm: card });
  if (await granted(desk, publish, card)) return 'go';
  markScreen(desk, publish, 'background');
  return 'later';
}

async function clearInForeground(desk: ScreenDesk, publish: Publish): Promise<Clearance> {
  if (!desk.ask) return 'later';
  const title = NOW_QUESTION;
  const card = { id: randomUUID(), title, detail: NOW_DETAIL, confirmLabel: 'Now', automatic: false };
  publish({ phase: 'confirm', status: title, confirm: card });
  return (await granted(desk, publish, card)) ? 'go' : 'later';
}

/** The card asks for a turn at the screen, and for no action. */
export function asksForScreen({ detail }: ConfirmCard): boolean {
  return detail === SCREEN_DETAIL || detail === NOW_DETAIL;
}

async function granted(desk: ScreenDesk, publish: Publish, card: ConfirmCard): Promise<boolean> {
  const yes = (await desk.ask?.(card)) === true;
  publish({ phase: 'acting', confirm: null, ...(!yes && { status: said('Thinking') }) });
  if (yes) grantScreen(desk);
  return yes;
}

export function grantScreen(desk: ScreenDesk): void {
  desk.foregroundCleared = desk.grantedThisRun = true;
}

/** Null when there is no telling whether the person is away, but they can be asked. */
async function waitUntilAway(desk: ScreenDesk, publish: Publish): Promise<Clearance | null> {
  const status = 'Waiting until you step away to use the screen';
  const turn = await awaitScreenTurn('away', {
    signal: desk.signal,
    maxWaitMs: desk.ask ? AWAY_WAIT_MS : AWAY_WAIT_UNATTENDED_MS,
    onWaiting: () => markScreen(desk, publish, 'waiting-away', { phase: 'waiting', status }),
  });
  if (turn === 'unknown' && desk.ask) return null;
  if (turn !== 'go') return giveUp(desk, publish, turn === 'cancelled');
  desk.foregroundCleared = true;
  return 'go';
}

/** In background work, waits for a pause in the person's typing. */
export async function screenPause(
  desk: ScreenDesk,
  publish: Publish,
  maxWaitMs = PAUSE_WAIT_MS,
): Promise<Clearance> {
  if (!desk.background) return 'go';
  const status = 'Waiting for a pause in your typing';
  const turn = await awaitScreenTurn('pause', {
    signal: desk.signal,
    maxWaitMs,
    onWaiting: () => markScreen(desk, publish, 'waiting-pause', { phase: 'waiting', status }),
  });
  if (turn === 'cancelled' || turn === 'timeout') return giveUp(desk, publish, turn === 'cancelled');
  markScreen(desk, publish, 'screen', { phase: 'acting' });
  return 'go';
}

/** The shorter wait before a step that only shows something. */
export function clearPresent(desk: ScreenDesk, publish: Publish): Promise<Clearance> {
  return screenPause(desk, publish, PRESENT_WAIT_MS);
}

function giveUp(desk: ScreenDesk, publish: Publish, cancelled: boolean): Clearance {
  markScreen(desk, publish, 'background', cancelled ? {} : { phase: 'acting' });
  return cancelled ? 'later' : 'busy';
}

function markScreen(
  desk: ScreenDesk,
  publish: Publish,
  screenUse: AgentScreenUse,
  patch: Partial<AgentRun> = {},
) {
  desk.screen = screenUse;
  publish({ ...patch, screenUse });
}

/** Marks a stretch of the agent's own input, so that it is not taken for the person's. */
export function screenStep(desk: ScreenDesk, edge: 'start' | 'end'): void {
  if (!desk.background) return;
  if (edge === 'start') activity.agentStart(Date.now());
  else activity.agentEnd(Date.now());
}

/** After a batch that used the screen. */
export function screenDone(desk: ScreenDesk, publish: Publish): void {
  if (desk.screen !== 'background') markScreen(desk, publish, 'background');
}

/** After a batch that did not: leave won by the person's stepping away lapses. */
export function foregroundReleased(desk: ScreenDesk, publish: Publish): void {
  desk.foregroundCleared = desk.preApproved || desk.grantedThisRun;
  screenDone(desk, publish);
}

/** Takes the page lock of a background-browser tool. Null for any other tool. */
export async function takeBackground(
  desk: ScreenDesk,
  tool: string,
  args: UnknownRecord,
): Promise<'ok' | 'cancelled' | null> {
  if (!isBackgroundTool(tool)) return null;
  const lock = backgroundLockFor(tool, args);
  return !lock || (await desk.lease.take(lock)) ? 'ok' : 'cancelled';
}
