// What surrounds every real input: checking its target, looking at the screen before and after, and keeping the
// record. An input is sent once and never retried.
import { sleep } from '../../../../shared/basics/time.ts';
import type { Point } from '../../../../shared/geometry/rect.ts';
import { logger } from '../../../core/log/logger.ts';
import { getForegroundWindow, getTextAtCaret } from '../../../core/win32/focus.ts';
import { winContextDegraded } from '../../../core/win32/helper.ts';
import { throughOwnChrome } from '../../../shell/panels/floating/mouse.ts';
import { cursorPosition, isOnScreen, pointText } from '../pointer/coordinates.ts';
import { isAt } from '../pointer/cursor.ts';
import type { InputOutcome } from '../pointer/held-input.ts';
import { compare, NOT_SAMPLED, sample, type ChangeVerdict, type ScreenSample } from '../screen/change.ts';
import { markFrameStale, StaleFrameError, traceCoordinate, type CoordinateTrace } from '../screen/frame.ts';
import { describeAction, describeTrace, describeWindow, type ActionRecord } from './report.ts';

/** The wait between the input and the second look. */
const SETTLE_MS = 180;
const SECOND_LOOK_MS = 600;
const MAX_RECENT = 40;
const FIELD_NOT_READ = 'the program does not tell what its field holds';

let recent: ActionRecord[] = [];

export interface Input {
  label: string;
  /** The desktop point at which the pointer ends; by default that of the trace. */
  target?: Point;
  /** Where it presses first, when that is somewhere else. */
  origin?: Point;
  trace?: CoordinateTrace;
  verify?: boolean;
  /** A few letters are too little to be seen on the whole screen, so the field itself is read as well. */
  typesText?: boolean;
  send(): Promise<InputOutcome>;
}

/** Oldest first, of all runs. */
export function recentActions(): ActionRecord[] {
  return [...recent];
}

function remember(record: ActionRecord): ActionRecord {
  recent = [...recent, record].slice(-MAX_RECENT);
  if (process.env.DORVANE_COMPUTER_DEBUG !== '0') logger('computer').info(`\n${describeAction(record)}`);
  return record;
}

/** The trace of a picture coordinate, or the finished record of why nothing can be aimed by it. */
export function aim(label: string, x: number, y: number): CoordinateTrace | ActionRecord {
  const refused = (detail: string, error: string) =>
    remember({
      action: label,
      phases: [{ phase: 'TARGET_FOUND', ok: false, detail }],
      ok: false,
      error,
      ms: 0,
    });
  try {
    return (
      traceCoordinate(x, y) ??
      refused(
        'no screenshot has been taken, so there is no picture to read a coordinate off',
        'take a screen.capture first',
      )
    );
  } catch (error) {
    if (!(error instanceof StaleFrameError)) throw error;
    return refused(
      'the last action changed the screen, so the coordinates in that screenshot no longer describe it',
      'the screenshot is out of date — take a fresh screen.capture and read the coordinate off that',
    );
  }
}

function checkTarget(record: ActionRecord, trace: CoordinateTrace): boolean {
  const ok = isOnScreen(trace.desktop);
  if (!ok) record.error = `${pointText(trace.desktop)} is not on any display`;
  record.phases.push({ phase: 'TARGET_FOUND', ok, detail: record.error ?? describeTrace(trace) });
  return ok;
}

async function noteFocus(record: ActionRecord): Promise<void> {
  const window = (record.windowBefore = await getForegroundWindow());
  const whyNone = winContextDegraded()
    ? 'the Windows helper is not running, so nothing can be read about the focused window'
    : 'no window reported itself as focused';
  record.phases.push({
    phase: 'WINDOW_FOCUSED',
    ok: !!window,
    detail: window ? describeWindow(window) : whyNone,
  });
}

async function deliver(record: ActionRecord, input: Input, target: Point | undefined): Promise<void> {
  const before = (record.cursorBefore = cursorPosition());
  const points = input.origin ? [target, input.origin] : [target];
  const { ok, error } = await throughOwnChrome(points, () => input.send());
  const after = (record.cursorAfter = cursorPosition());
  if (target) {
    const detail = `${pointText(before)} -> ${pointText(after)}`;
    record.phases.push({ phase: 'CURSOR_MOVED', ok: isAt(after, target), detail });
  }
  record.phases.push({ phase: 'INPUT_SENT', ok, detail: error });
  Object.assign(record, { ok, error });
}

interface Look {
  screen: ScreenSample | null;
  /** What the field holds; null when nobody knows. */
  text: string | null;
}

async function look({ typesText }: Input): Promise<Look> {
  const [screen, text] = await Promise.all([sample(), typesText ? getTextAtCaret() : null]);
  return { screen, text };
}

function judge(input: Input, before: Look, after: Look, target?: Point): ChangeVerdict {
  const verdict = compare(before.screen, after.screen, target);
  if (verdict.changed || !input.typesText) return verdict;
  if (before.text === null || after.text === null) return { ...verdict, unavailable: FIELD_NOT_READ };
  return { ...verdict, changed: before.text !== after.text, unavailable: undefined };
}

async function checkResult(record: ActionRecord, input: Input, before: Look, target?: Point): Promise<void> {
  await sleep(SETTLE_MS);
  let after = await look(input);
  let verdict = judge(input, before, after, target);
  // A menu or a slow window may need a moment more.
  if (!verdict.changed && !verdict.unavailable) {
    await sleep(SECOND_LOOK_MS);
    after = await look(input);
    verdict = judge(input, before, after, target);
  }
  const isSeen = after.screen !== null;
  record.phases.push({ phase: 'INPUT_OBSERVED', ok: isSeen, detail: isSeen ? undefined : NOT_SAMPLED });
  const { changed, moved, frameDelta, localDelta } = (record.verification = verdict);
  const detail = changed
    ? `something changed (screen ${frameDelta}, target ${localDelta ?? 'n/a'})`
    : 'nothing on screen changed';
  record.phases.push({ phase: 'RESULT_VERIFIED', ok: changed, detail });
  // After a tick, the rest of a form lies where the picture shows it.
  if (moved) markFrameStale();
  record.windowAfter = await getForegroundWindow();
}

export async function act(input: Input): Promise<ActionRecord> {
  const { label, trace, target = trace?.desktop, verify = true } = input;
  const startedAt = Date.now();
  const record: ActionRecord = { action: label, phases: [], coordinates: trace, ok: false, ms: 0 };
  if (!trace || checkTarget(record, trace)) {
    await noteFocus(record);
    const before = verify ? await look(input) : null;
    await deliver(record, input, target);
    if (record.ok && before) await checkResult(record, input, before, target);
  }
  return remember({ ...record, ms: Date.now() - startedAt });
}
