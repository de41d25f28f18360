// Puts a slider or a spin box to a value and reads it back: through Windows where it can be written, else by dragging.
import { roundTo } from '../../../../shared/basics/numbers.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { sleep } from '../../../../shared/basics/time.ts';
import type { ScreenBox } from '../../../../shared/focus/focus-context.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { num, str } from '../../../agent/tools/arguments.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { uiSetValue, type UiValueResult } from '../../../core/win32/controls.ts';
import { getForegroundWindow } from '../../../core/win32/focus.ts';
import { focusApp } from '../../../core/win32/launch.ts';
import { findWindow } from '../apps/windows.ts';
import { dragDesktop } from '../input/actions.ts';
import { isOwnProcess, OWN_WINDOW } from '../input/own-windows.ts';
import { reportAction, type ActionRecord } from '../input/report.ts';
import { physicalToDip } from '../pointer/coordinates.ts';
import { AFTER_FOCUS_MS } from './press-control.ts';
import {
  closeEnough,
  correctFraction,
  fractionOf,
  orientationOf,
  parseSliderTarget,
  sliderPoint,
  snap,
  targetFraction,
  valueAt,
  type SliderTarget,
  type ValueRange,
} from './slider.ts';

const MAX_DRAGS = 3;
const READ_AFTER_DRAG_MS = 120;

/** A control that was found, and what is wanted of it. */
interface Setting {
  address: Parameters<typeof uiSetValue>[0];
  name: string;
  reading: UiValueResult;
  range: ValueRange | null;
  /** The wanted value in the call's own words. */
  asked: string;
  /** In the control's units; null for a position along a control that has no range. */
  target: number | null;
}

const formatNumber = (value: number) => String(roundTo(value, 6));
const percentOf = (fraction: number) => `${Math.round(fraction * 100)}%`;
/** NaN when the control holds no number. */
const readNumber = ({ after }: UiValueResult) => num(after, NaN);

function rangeOf({ readable, min, max, step }: UiValueResult): ValueRange | null {
  return readable && min !== undefined && max !== undefined && max > min ? { min, max, step } : null;
}

function targetOf(wanted: SliderTarget, range: ValueRange | null): number | null {
  if (wanted.kind === 'absolute') return wanted.value;
  return range && snap(valueAt(wanted.fraction, range), range);
}

function holds(control: string, value: string, text: string): ToolResult {
  return { ok: true, text, value: { control, value } };
}

function wasKept({ range, target, asked }: Setting, written: UiValueResult): boolean {
  const held = readNumber(written);
  if (written.did === 'range' && range && target !== null) return closeEnough(target, held, range);
  if (str(written.after).trim().toLowerCase() === asked.toLowerCase()) return true;
  return target !== null && closeEnough(target, held, { min: target - 1, max: target + 1 });
}

/** Null when there is nothing that Windows could write. */
async function write(setting: Setting): Promise<ToolResult | null> {
  const { address, name, reading, range, asked, target } = setting;
  if (target === null) return null;
  const written = await uiSetValue(address, range ? formatNumber(target) : asked, 'set');
  if (!written.ok) {
    return written.did === 'nopattern'
      ? null
      : failed(written.error ?? `"${name}" would not take that value`);
  }
  const now = str(written.after);
  if (!wasKept(setting, written)) {
    return failed(
      `"${name}" was set to ${formatNumber(target)} through Windows and now reads ${now || 'nothing'}. The control did not keep the value — it may round, clamp, or only accept certain steps. Read it with screen.state before trying again.`,
    );
  }
  const rangeNote = range ? ` (its range is ${range.min} to ${range.max})` : '';
  const before = written.before ?? reading.before ?? 'unknown';
  return holds(
    name,
    now,
    `set "${name}" to ${now}${rangeNote}, and read it back: it now holds ${now}. It was ${before} before.`,
  );
}

function dragThumb({ reading }: Setting, rect: ScreenBox, from: number, to: number): Promise<ActionRecord> {
  const pointAt = (fraction: number) =>
    physicalToDip(sliderPoint(rect, fraction, orientationOf(rect, reading.orientation)));
  return dragDesktop(pointAt(from), pointAt(to));
}

/** Each try is aimed off by what the one before it missed. */
async function dragUntilClose(
  setting: Setting,
  rect: ScreenBox,
  range: ValueRange,
  target: number,
  wanted: number,
): Promise<ToolResult> {
  const { address, name, reading } = setting;
  const rangeNote = `(range ${range.min} to ${range.max})`;
  let aim = wanted;
  let current = num(reading.before, NaN);
  for (let tries = 1; tries <= MAX_DRAGS; tries++) {
    const drag = await dragThumb(
      setting,
      rect,
      Number.isNaN(current) ? aim : fractionOf(current, range),
      aim,
    );
    if (!drag.ok) return reportAction(drag);
    await sleep(READ_AFTER_DRAG_MS);
    current = readNumber(await uiSetValue(address, '', 'get'));
    if (Number.isNaN(current)) break;
    if (closeEnough(target, current, range)) {
      const way = orientationOf(rect, reading.orientation) === 'vertical' ? 'up' : 'along';
      return holds(
        name,
        String(current),
        `"${name}" publishes no writable value, so its thumb was dragged ${way} it (${counted(tries, 'try', 'tries')}), and read back: it now holds ${current} ${rangeNote}.`,
      );
    }
    aim = correctFraction(wanted, aim, fractionOf(current, range));
  }
  return failed(
    `"${name}" was dragged towards ${formatNumber(target)} and reads ${Number.isNaN(current) ? 'nothing readable' : current} afterwards ${rangeNote}. HINT: some sliders only move in steps with the arrow keys — click the thumb and use keys.press left/right, then read it back with screen.state.`,
  );
}

async function dragInstead(setting: Setting, aim: number | null, app: string): Promise<ToolResult> {
  const { name, reading, range, asked, target } = setting;
  const { rect } = reading;
  if (!rect) {
    return failed(
      `"${name}" publishes no writable value and no position on screen, so it cannot be set this way. HINT: take a screen.capture and use cursor.drag on the thumb you can see.`,
    );
  }
  if (aim === null) {
    return failed(
      `"${name}" publishes no writable value and no range, so there is no way to know where ${asked} is along it. HINT: give a position instead ("40%", "max"), or take a screen.capture and use cursor.drag.`,
    );
  }
  if (app) {
    if (!(await focusApp(app)).ok) {
      return failed(`"${name}" can only be dragged with ${app} in front, and it would not come forward.`);
    }
    await sleep(AFTER_FOCUS_MS);
  }
  if (range && target !== null) return dragUntilClose(setting, rect, range, target, aim);

  const drag = await dragThumb(setting, rect, aim, aim);
  if (!drag.ok) return reportAction(drag);
  return succeeded(
    `dragged "${name}" to ${percentOf(aim)} along it. It publishes no value at all, so this is NOT confirmed — take a screen.capture and look at where the thumb is before relying on it.`,
  );
}

export async function setControl(args: UnknownRecord): Promise<ToolResult> {
  const asked = str(args.value ?? args.to).trim();
  const wanted = parseSliderTarget(asked);
  if (!wanted) {
    return failed(
      'what should it be set to? Give "value" as a number in the control\'s own units (30, or 1:30 for a time), or as a position along it ("40%", "max", "min", "half").',
    );
  }
  const ref = Math.max(0, Math.round(num(args.ref, 0)));
  const givenName = str(args.name ?? args.control).trim();
  if (!ref && !givenName) {
    return failed('which control? pass its ref from screen.state, or its name ("Volume", "Zoom", "Seek").');
  }
  const app = str(args.app).trim();
  const found = app && !ref ? await findWindow(app) : undefined;
  if (found && !found.window) return failed(`"${app}" has no window open. HINT: app.open starts it.`);

  const process = found?.window?.process ?? (await getForegroundWindow())?.process;
  if (!ref && process && isOwnProcess(process)) return failed(OWN_WINDOW);
  const address = { ref, name: givenName, hwnd: found?.window?.hwnd };
  const reading = await uiSetValue(address, '', 'get');
  if (!reading.ok && !reading.name) return failed(reading.error ?? 'that control could not be found');
  const name = reading.name || givenName || `[${ref}]`;
  const range = rangeOf(reading);
  const aim = targetFraction(wanted, range);
  if (range && aim === null) {
    return failed(
      `"${name}" runs from ${range.min} to ${range.max}, so ${asked} is not a value it can hold. Nothing was changed.`,
    );
  }
  const setting = { address, name, reading, range, asked, target: targetOf(wanted, range) };
  return (await write(setting)) ?? dragInstead(setting, aim, app);
}
