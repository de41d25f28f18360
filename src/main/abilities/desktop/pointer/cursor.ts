// Drives the real pointer for the agent. No button is pressed before the pointer has been seen at its target.
// Points are in logical pixels. Gestures are not serialised: a caller awaits one before it starts the next.
import { platform } from '../../../../platform/current.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { sleep } from '../../../../shared/basics/time.ts';
import type { ScreenBox } from '../../../../shared/focus/focus-context.ts';
import { centreOf, type Point } from '../../../../shared/geometry/rect.ts';
import { logger } from '../../../core/log/logger.ts';
import { throughOwnChrome } from '../../../shell/panels/floating/mouse.ts';
import { approachDelay, approachPath, randomBetween } from './approach.ts';
import { cursorPosition, isOnScreen, pointText, rectToPoint } from './coordinates.ts';
import type { DragPlan } from './drag-plan.ts';
import { heldButtons, pressButton, releaseButton, withModifiers, type InputOutcome } from './held-input.ts';
import { MAX_NOTCHES, modifierPrefix, type MouseButton, type ScrollDirection } from './input-words.ts';
import { systemMouse, type Mouse } from './mouse.ts';

const log = logger('cursor');

const PLACE_TOLERANCE_PX = 2;
const SETTLE_MS = 25;
/** A window manager may hold a click back and then replay it wherever the pointer is by then. */
const REPLAY_MS = 300;
/** A host that polls the pointer reports a move late, so a miss is looked at again for a while. */
const READ_BACK = { looks: 25, everyMs: 10 };

export const NO_POINTER = 'the pointer could not be driven on this machine';

export interface PointerResult extends InputOutcome {
  /** Where the pointer was seen, or the point asked for when nothing moved. */
  landed: Point;
}

export interface PressOptions {
  button?: MouseButton;
  modifiers?: readonly string[];
}

export interface ClickOptions extends PressOptions {
  double?: boolean;
}

/** Whether the pointer can be driven on this machine. The first call loads the library that does it. */
export async function cursorAvailable(): Promise<boolean> {
  return systemMouse() !== null;
}

export function isAt(pointer: Point, target: Point): boolean {
  return Math.max(Math.abs(pointer.x - target.x), Math.abs(pointer.y - target.y)) <= PLACE_TOLERANCE_PX;
}

async function place(mouse: Mouse, point: Point): Promise<PointerResult> {
  try {
    await mouse.jumpTo(point);
    for (let look = 1; look < READ_BACK.looks && !isAt(cursorPosition(), point); look++) {
      await sleep(READ_BACK.everyMs);
    }
    const landed = cursorPosition();
    return { ok: isAt(landed, point), landed };
  } catch (error) {
    log.error('could not move the pointer:', error);
    return { ok: false, landed: point };
  }
}

function missed(point: Point, landed: Point, consequence = ''): PointerResult {
  const error = `the pointer was sent to ${pointText(point)} and is at ${pointText(landed)}${consequence}`;
  return { ok: false, landed, error };
}

/** A failure on the way is ignored: the placement that follows decides. */
async function approach(mouse: Mouse, point: Point): Promise<void> {
  try {
    const display = platform().screen.displayNearest(point);
    const path = approachPath(cursorPosition(), point, centreOf(display.bounds));
    for (const [index, step] of path.entries()) {
      await mouse.jumpTo(step);
      await sleep(approachDelay(index / (path.length - 1)));
    }
  } catch {
    return;
  }
}

/** Runs a gesture with the mouse. What it throws is logged as "could not <verb>" and becomes its failure. */
async function gesture(
  verb: string,
  point: Point,
  perform: (mouse: Mouse) => Promise<PointerResult>,
): Promise<PointerResult> {
  const mouse = systemMouse();
  if (!mouse) return { ok: false, landed: point, error: NO_POINTER };
  try {
    return await perform(mouse);
  } catch (error) {
    log.error(`could not ${verb}:`, error);
    return { ok: false, landed: cursorPosition(), error: errorMessage(error) };
  }
}

export async function moveTo(point: Point): Promise<boolean> {
  const mouse = systemMouse();
  return mouse !== null && (await place(mouse, point)).ok;
}

export function clickAt(point: Point, options: ClickOptions = {}): Promise<PointerResult> {
  const { button = 'left', double = false, modifiers = [] } = options;
  return gesture('click', point, async (mouse) => {
    await approach(mouse, point);
    await sleep(randomBetween(100, 300));
    const { ok, landed } = await place(mouse, point);
    if (!ok) {
      return missed(
        point,
        landed,
        '. The move did not take effect, so a click here would land somewhere nobody chose.',
      );
    }
    await sleep(SETTLE_MS);
    const sent = await withModifiers(modifiers, () => mouse.click(button, double));
    const asked = pointText(landed) === pointText(point) ? '' : ` (asked for ${pointText(point)})`;
    if (sent.ok) {
      log.info(
        `${modifierPrefix(modifiers)}${double ? 'double-' : ''}${button} at ${pointText(landed)}${asked}`,
      );
    }
    return { ...sent, landed };
  });
}

/** Clicks the centre of a rectangle in physical pixels, and puts the pointer back where the user left it. */
export async function clickRect(rect: ScreenBox): Promise<PointerResult> {
  const centre = rectToPoint(rect);
  if (!isOnScreen(centre)) {
    const error = `the control is at ${pointText(centre)}, which is not on any display — it is probably scrolled out of view`;
    return { ok: false, landed: centre, error };
  }
  const before = cursorPosition();
  const result = await throughOwnChrome([centre], () => clickAt(centre).finally(() => sleep(REPLAY_MS)));
  await moveTo(before);
  return result;
}

/** The button stays down until `mouseUp` or `releaseAll`. */
export function mouseDown(point: Point, button: MouseButton = 'left'): Promise<PointerResult> {
  return gesture('press', point, async (mouse) => {
    await approach(mouse, point);
    const { ok, landed } = await place(mouse, point);
    if (!ok) return missed(point, landed);
    await sleep(SETTLE_MS);
    await pressButton(mouse, button);
    log.info(`${button} button DOWN at ${pointText(landed)}`);
    return { ok, landed };
  });
}

export function mouseUp(point?: Point | null, button: MouseButton = 'left'): Promise<PointerResult> {
  return gesture('release', point ?? cursorPosition(), async (mouse) => {
    if (point) {
      const { ok, landed } = await place(mouse, point);
      if (!ok) {
        await releaseButton(mouse, button).catch(() => {});
        return { ok, landed, error: 'the pointer could not be moved before releasing' };
      }
      await sleep(SETTLE_MS);
    }
    await releaseButton(mouse, button);
    const landed = cursorPosition();
    log.info(`${button} button UP at ${pointText(landed)}`);
    return { ok: true, landed };
  });
}

async function pressAndTravel(mouse: Mouse, button: MouseButton, plan: DragPlan): Promise<void> {
  await pressButton(mouse, button);
  try {
    await sleep(plan.pressHoldMs);
    for (const point of plan.points) {
      await mouse.jumpTo(point);
      await sleep(plan.stepDelayMs);
    }
    await sleep(plan.dropHoldMs);
  } finally {
    if (heldButtons().includes(button)) await releaseButton(mouse, button);
  }
}

export function dragAlong(start: Point, plan: DragPlan, options: PressOptions = {}): Promise<PointerResult> {
  const { button = 'left', modifiers = [] } = options;
  return gesture('drag', start, async (mouse) => {
    await approach(mouse, start);
    const placed = await place(mouse, start);
    if (!placed.ok) return missed(start, placed.landed, ', so the drag was not started');
    await sleep(SETTLE_MS);
    const sent = await withModifiers(modifiers, () => pressAndTravel(mouse, button, plan));
    const landed = cursorPosition();
    const route = `${pointText(start)} -> ${pointText(landed)} in ${plan.points.length} moves`;
    if (sent.ok) log.info(`${modifierPrefix(modifiers)}${button} drag ${route}`);
    return { ...sent, landed };
  });
}

export async function scrollBy(notches: number, direction: ScrollDirection = 'down'): Promise<boolean> {
  const turned = await gesture('scroll', cursorPosition(), async (mouse) => {
    await mouse.scroll(clamp(Math.round(Math.abs(notches)), 1, MAX_NOTCHES), direction);
    return { ok: true, landed: cursorPosition() };
  });
  return turned.ok;
}
