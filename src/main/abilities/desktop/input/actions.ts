// The inputs that the tools send, each through the one pipeline. An x and a y are pixels of the held frame.
import type { Point } from '../../../../shared/geometry/rect.ts';
import { attemptTyping, pressKeys } from '../../../core/win32/keys.ts';
import { isReadyToPaste } from '../../../shell/delivery/clipboard-snapshot.ts';
import {
  clickAt,
  dragAlong,
  mouseDown,
  mouseUp,
  moveTo,
  scrollBy,
  type ClickOptions,
  type PressOptions,
} from '../pointer/cursor.ts';
import { planDrag, type DragPace } from '../pointer/drag-plan.ts';
import { withModifiers, type InputOutcome } from '../pointer/held-input.ts';
import { modifierPrefix, type MouseButton, type ScrollDirection } from '../pointer/input-words.ts';
import type { CoordinateTrace } from '../screen/frame.ts';
import { act, aim } from './pipeline.ts';
import type { ActionRecord } from './report.ts';

const PERHAPS_TYPED =
  'Windows did not confirm the typing, so some or all of the text may be there. Look at the field (screen.state or screen.capture) before you type any of it again';

type DragOptions = PressOptions & DragPace;

function isRefusal(aimed: CoordinateTrace | ActionRecord): aimed is ActionRecord {
  return 'phases' in aimed;
}

async function actAt(
  label: string,
  { x, y }: Point,
  send: (point: Point) => Promise<InputOutcome>,
  verify = true,
): Promise<ActionRecord> {
  const trace = aim(label, x, y);
  return isRefusal(trace) ? trace : act({ label, trace, verify, send: () => send(trace.desktop) });
}

export function click(x: number, y: number, options: ClickOptions = {}): Promise<ActionRecord> {
  const { button = 'left', double, modifiers } = options;
  const label = `${modifierPrefix(modifiers)}${double ? 'double-' : ''}${button} click`;
  return actAt(label, { x, y }, (point) => clickAt(point, options));
}

export function move(x: number, y: number): Promise<ActionRecord> {
  return actAt('move', { x, y }, async (point) => ({ ok: await moveTo(point) }), false);
}

export function hold(x: number, y: number, button: MouseButton = 'left'): Promise<ActionRecord> {
  return actAt(`${button} hold`, { x, y }, (point) => mouseDown(point, button));
}

/** A button must come up even when the point cannot be aimed at: it is then released in place. */
export function release(x?: number, y?: number, button: MouseButton = 'left'): Promise<ActionRecord> {
  const label = `${button} release`;
  const aimed = x === undefined || y === undefined ? undefined : aim(label, x, y);
  const trace = aimed && !isRefusal(aimed) ? aimed : undefined;
  return act({ label, trace, send: () => mouseUp(trace?.desktop, button) });
}

function dragInput(from: Point, to: Point, options: DragOptions = {}) {
  return { origin: from, target: to, send: () => dragAlong(from, planDrag(from, to, options), options) };
}

export async function drag(from: Point, to: Point, options: DragOptions = {}): Promise<ActionRecord> {
  const { button = 'left', modifiers } = options;
  const label = `${modifierPrefix(modifiers)}${button === 'left' ? '' : `${button} `}drag`;
  const start = aim(label, from.x, from.y);
  if (isRefusal(start)) return start;
  const drop = aim(label, to.x, to.y);
  if (isRefusal(drop)) return drop;
  return act({ label, trace: drop, ...dragInput(start.desktop, drop.desktop, options) });
}

/** Between desktop points, so no frame is involved. */
export function dragDesktop(from: Point, to: Point): Promise<ActionRecord> {
  return act({ label: 'slider drag', ...dragInput(from, to) });
}

export function scroll(
  notches: number,
  direction: ScrollDirection,
  modifiers: readonly string[] = [],
): Promise<ActionRecord> {
  return act({
    label: `${modifierPrefix(modifiers)}scroll ${direction}`,
    async send() {
      let turned = false;
      const held = await withModifiers(modifiers, async () => (turned = await scrollBy(notches, direction)));
      return { ...held, ok: held.ok && turned };
    },
  });
}

export function type(text: string): Promise<ActionRecord> {
  return act({
    label: 'type',
    typesText: true,
    async send() {
      const outcome = await attemptTyping(text);
      return { ok: outcome === 'typed', error: outcome === 'unknown' ? PERHAPS_TYPED : undefined };
    },
  });
}

export function key(combo: string, repeat = 1): Promise<ActionRecord> {
  return act({ label: `key ${combo}`, send: async () => ({ ok: await pressKeys(combo, repeat) }) });
}

/** The text has been put on the clipboard. */
export function paste(text: string): Promise<ActionRecord> {
  const send = async () =>
    (await isReadyToPaste(text))
      ? { ok: await pressKeys('ctrl+v') }
      : { ok: false, error: 'another program keeps the clipboard, so nothing was pasted' };
  return act({ label: 'paste', typesText: true, send });
}
