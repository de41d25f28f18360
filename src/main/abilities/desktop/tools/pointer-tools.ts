// The tools that aim the real pointer at pixels of the last screen.capture picture.
import type { StepPhrase } from '../../../../shared/agent/step-texts.ts';
import { naming } from '../../../../shared/agent/step-words.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import type { Point } from '../../../../shared/geometry/rect.ts';
import { ONLY_READS, unverified } from '../../../agent/reasoning/goal/coverage.ts';
import { num, str } from '../../../agent/tools/arguments.ts';
import { fail, failed, succeeded } from '../../../agent/tools/failure.ts';
import { clip } from '../../../agent/tools/observation.ts';
import { KEEPS_TO_ITSELF, type Tool, type ToolContext, type ToolResult } from '../../../agent/tools/tool.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { agentClicked, penMovedTo } from '../../overlay/bridge.ts';
import { click, drag, hold, move, release, scroll } from '../input/actions.ts';
import { isOwnWindowAt, OWN_WINDOW } from '../input/own-windows.ts';
import { recentActions } from '../input/pipeline.ts';
import { describeAction, effectOf, notCompared, nothingHappened, reportAction } from '../input/report.ts';
import { distanceBetween, isOnScreen, pointText } from '../pointer/coordinates.ts';
import { MIN_DRAG_PX } from '../pointer/drag-plan.ts';
import { releaseAll } from '../pointer/held-input.ts';
import {
  clampNotches,
  parseButton,
  parseModifiers,
  parseScrollDirection,
  type Modifier,
  type MouseButton,
} from '../pointer/input-words.ts';
import { frameToDesktop } from '../screen/frame.ts';
import { asksByName, asksUnlessHarmless, pressedAt } from './pressed.ts';

const ACTIONS_SHOWN = 6;

const MISSING_POINT = fail(
  'BAD_ARGS',
  'give both coordinates as numbers, e.g. {"x":640,"y":360}.',
  'they are pixels in the last screen.capture picture. Take one first if you have not.',
);

/** What every tool that sends real input has in common. */
export const REAL_INPUT = {
  actionClass: 'write',
  verifier: unverified('a changed screen shows that something happened, not that it was the right thing'),
  lane: 'foreground',
} as const;

/** The pixel that two arguments name, and where it lies on the desktop. */
function point(x: unknown, y: unknown): (Point & { desktop: Point }) | null {
  const pixel = { x: num(x, NaN), y: num(y, NaN) };
  return Number.isNaN(pixel.x + pixel.y) ? null : { ...pixel, desktop: frameToDesktop(pixel.x, pixel.y) };
}

function offScreen(what: string, hint?: string): ToolResult {
  return failed(fail('OFF_SCREEN', `${what} is not on any display.`, hint));
}

/** `undone` completes "Nothing was ...". */
function readModifiers(args: UnknownRecord, undone: string): { modifiers: Modifier[] } | ToolResult {
  const { modifiers, refused } = parseModifiers(args.modifiers ?? args.modifier);
  return refused.length > 0 ? failed(`${refused.join('; ')}. Nothing was ${undone}.`) : { modifiers };
}

function readPress(
  args: UnknownRecord,
  undone: string,
): { button: MouseButton; modifiers: Modifier[] } | ToolResult {
  const button = parseButton(args.button);
  if (!button) return failed(`"${str(args.button)}" is not a mouse button — left, right or middle.`);
  const held = readModifiers(args, undone);
  return 'text' in held ? held : { button, ...held };
}

/** Holding and releasing refuse no word. */
function heldButton(args: UnknownRecord): MouseButton {
  const word = str(args.button).toLowerCase();
  return word === 'right' || word === 'middle' ? word : 'left';
}

async function runClick(args: UnknownRecord): Promise<ToolResult> {
  const at = point(args.x, args.y);
  if (!at) return failed(MISSING_POINT);
  if (!isOnScreen(at.desktop)) {
    const hint =
      'give x,y as they appear in the last screen.capture picture, not as a fraction and not as a percentage.';
    return offScreen(pointText(at.desktop), hint);
  }
  const press = readPress(args, 'clicked');
  if ('text' in press) return press;
  if (await isOwnWindowAt(at.desktop)) return failed(OWN_WINDOW);
  const record = await click(at.x, at.y, { ...press, double: args.double === true });
  const { x, y } = record.cursorAfter ?? at.desktop;
  agentClicked(x, y);
  return reportAction(record);
}

async function runHold(args: UnknownRecord, { signal }: ToolContext): Promise<ToolResult> {
  const at = point(args.x, args.y);
  if (!at) return failed(MISSING_POINT);
  if (await isOwnWindowAt(at.desktop)) return failed(OWN_WINDOW);
  const record = await hold(at.x, at.y, heldButton(args));
  // A run that was stopped while the pointer was on its way has already let go of what it held then.
  if (signal.aborted) await releaseAll();
  const result = reportAction(record);
  if (!record.ok) return result;
  return {
    ...result,
    text: `${result.text}\nThe button is STILL DOWN. Call cursor.release when you are finished with it.`,
  };
}

async function runRelease(args: UnknownRecord): Promise<ToolResult> {
  const at = point(args.x, args.y);
  return reportAction(await release(at?.x, at?.y, heldButton(args)));
}

async function runMove(args: UnknownRecord): Promise<ToolResult> {
  const at = point(args.x, args.y);
  if (!at) return failed(MISSING_POINT);
  if (!isOnScreen(at.desktop)) return offScreen(pointText(at.desktop));
  const record = await move(at.x, at.y);
  if (!record.ok) return reportAction(record);
  const landed = record.cursorAfter ?? at.desktop;
  penMovedTo(landed.x, landed.y);
  return succeeded(`pointer at ${pointText(at)}`);
}

async function runDrag(args: UnknownRecord): Promise<ToolResult> {
  const [from, to] = [point(args.fromX, args.fromY), point(args.toX, args.toY)];
  if (!from || !to) return failed(MISSING_POINT);
  if (!isOnScreen(from.desktop) || !isOnScreen(to.desktop)) return offScreen('one end of that drag');
  if (distanceBetween(from.desktop, to.desktop) < MIN_DRAG_PX) {
    return failed(
      'that drag starts and ends at the same point, which is a long click rather than a drag. HINT: cursor.hold and cursor.release, or cursor.click.',
    );
  }
  const press = readPress(args, 'dragged');
  if ('text' in press) return press;
  if ((await isOwnWindowAt(from.desktop)) || (await isOwnWindowAt(to.desktop))) return failed(OWN_WINDOW);
  const record = await drag(from, to, { ...press, speed: args.speed, steps: args.steps });
  agentClicked(to.desktop.x, to.desktop.y);
  return reportAction(record);
}

async function runScroll(args: UnknownRecord): Promise<ToolResult> {
  const notches = clampNotches(args.notches);
  const direction = parseScrollDirection(args.direction);
  if (!direction) return failed(`"${str(args.direction)}" is not a direction — up, down, left or right.`);
  const held = readModifiers(args, 'scrolled');
  if ('text' in held) return held;
  const record = await scroll(notches, direction, held.modifiers);
  if (!record.ok) return failed(record.error ?? 'the wheel could not be driven on this machine');

  const scrolled = `scrolled ${direction} ${notches} notches`;
  const effect = effectOf(record);
  if (effect === 'changed') return succeeded(`${scrolled} and the view moved`);
  if (effect === 'unknown') return succeeded(`${scrolled}. ${notCompared(record)}`);
  const sideways =
    (direction === 'left' || direction === 'right') && !held.modifiers.includes('shift')
      ? ' Some apps only scroll sideways with Shift held on the wheel — try direction "down" with "modifiers": "shift", or cursor.drag the horizontal scrollbar.'
      : '';
  return nothingHappened(
    `${scrolled} and nothing on screen moved.`,
    `the wheel goes to whatever is under the pointer. Move it over the thing you want scrolled first with cursor.move, or the page may already be at the end.${sideways}`,
  );
}

async function runDebug(): Promise<ToolResult> {
  const described = recentActions().slice(-ACTIONS_SHOWN).map(describeAction);
  return succeeded(clip(described.join('\n\n')) || 'no pointer actions yet in this run');
}

/** Told what lies there, the step names the window too. */
function sayClick({ label, what, window }: UnknownRecord): StepPhrase {
  const name = str(label) || str(what);
  if (str(label) || !str(window)) return naming('click "{name}"', name, 'click on the screen');
  const values = { name, window: str(window) };
  return name
    ? { text: 'click "{name}" in the window {window}', values }
    : { text: 'click in the window {window}', values };
}

const refusedIfOurs =
  (x: string, y: string) =>
  async (args: UnknownRecord): Promise<string | null> => {
    const at = point(args[x], args[y]);
    return at && (await isOwnWindowAt(at.desktop)) ? OWN_WINDOW : null;
  };

const underPoint = (x: string, y: string) => (args: UnknownRecord) =>
  pressedAt(point(args[x], args[y])?.desktop ?? null, {
    isDouble: args.double === true,
    button: parseButton(args.button),
  });

export const pointerTools: readonly Tool[] = [
  {
    name: 'cursor.click',
    summary: serverPrompt('tool.cursor.click', 1),
    args: '{ "x": 640, "y": 360, "what": "Milk" } — "what" is what you click, as it reads; optional "button": "right", "double": true, "modifiers": "ctrl" or "shift" or "alt"',
    step: sayClick,
    ...REAL_INPUT,
    paths: 'none',
    lock: 'none',
    app: 'none',
    sends: 'presses',
    pressed: underPoint('x', 'y'),
    asks: asksUnlessHarmless,
    refuses: refusedIfOurs('x', 'y'),
    run: runClick,
  },
  {
    name: 'cursor.hold',
    summary: serverPrompt('tool.cursor.hold', 1),
    args: '{ "x": 640, "y": 360 } plus optional "button": "right"',
    step: 'drag on the screen',
    ...REAL_INPUT,
    actionClass: 'unknown',
    paths: 'none',
    ...KEEPS_TO_ITSELF,
    sends: 'presses',
    pressed: underPoint('x', 'y'),
    asks: asksUnlessHarmless,
    refuses: refusedIfOurs('x', 'y'),
    run: runHold,
  },
  {
    name: 'cursor.release',
    summary: serverPrompt('tool.cursor.release', 1),
    args: '{ "x": 900, "y": 360 } — or {} to release in place',
    step: 'drag on the screen',
    ...REAL_INPUT,
    actionClass: 'unknown',
    paths: 'none',
    ...KEEPS_TO_ITSELF,
    run: runRelease,
  },
  {
    name: 'cursor.debug',
    summary: serverPrompt('tool.cursor.debug', 1),
    args: '{}',
    step: 'move the pointer',
    counts: null,
    actionClass: 'read',
    verifier: ONLY_READS,
    lane: 'foreground',
    paths: 'none',
    ...KEEPS_TO_ITSELF,
    run: runDebug,
  },
  {
    name: 'cursor.move',
    summary: serverPrompt('tool.cursor.move', 1),
    args: '{ "x": 640, "y": 360 }',
    step: 'move the pointer',
    actionClass: 'read',
    verifier: unverified('it only places the pointer, and does not look at what that shows'),
    lane: 'foreground',
    paths: 'none',
    ...KEEPS_TO_ITSELF,
    run: runMove,
  },
  {
    name: 'cursor.drag',
    summary: serverPrompt('tool.cursor.drag', 1),
    args: '{ "fromX": 100, "fromY": 200, "toX": 400, "toY": 200 } plus optional "button", "modifiers", "speed": "slow"|"normal"|"fast", "steps"',
    step: 'drag on the screen',
    ...REAL_INPUT,
    paths: 'none',
    ...KEEPS_TO_ITSELF,
    sends: 'presses',
    // Dropped there, a file may be deleted or sent.
    pressed: underPoint('toX', 'toY'),
    asks: asksByName,
    refuses: async (args) =>
      (await refusedIfOurs('fromX', 'fromY')(args)) ?? (await refusedIfOurs('toX', 'toY')(args)),
    run: runDrag,
  },
  {
    name: 'cursor.scroll',
    summary: serverPrompt('tool.cursor.scroll', 1),
    args: '{ "notches": 3, "direction": "down" } — direction is up, down, left or right; optional "modifiers"',
    step: 'scroll on the screen',
    ...REAL_INPUT,
    paths: 'none',
    ...KEEPS_TO_ITSELF,
    run: runScroll,
  },
];
