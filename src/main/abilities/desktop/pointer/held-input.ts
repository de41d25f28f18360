// The modifier keys and mouse buttons that the agent holds down, so that none outlives the run that pressed it.
import { sleep } from '../../../../shared/basics/time.ts';
import { logger } from '../../../core/log/logger.ts';
import { holdModifiers } from '../../../core/win32/keys.ts';
import type { MouseButton } from './input-words.ts';
import { systemMouse, type Mouse } from './mouse.ts';

const log = logger('cursor');

const MODIFIER_SETTLE_MS = 30;

const modifiersDown = new Set<string>();
const buttonsDown = new Set<MouseButton>();

export interface InputOutcome {
  ok: boolean;
  error?: string;
}

export function heldButtons(): MouseButton[] {
  return [...buttonsDown];
}

export async function pressButton(mouse: Mouse, button: MouseButton): Promise<void> {
  await mouse.press(button);
  buttonsDown.add(button);
}

/** A button that would not come up stays on the list, for `releaseAll`. */
export async function releaseButton(mouse: Mouse, button: MouseButton): Promise<void> {
  await mouse.release(button);
  buttonsDown.delete(button);
}

/** Runs `action` only if the modifiers are down. What it throws passes on, after they have been let go. */
export async function withModifiers(
  modifiers: readonly string[],
  action: () => Promise<unknown>,
): Promise<InputOutcome> {
  if (modifiers.length === 0) {
    await action();
    return { ok: true };
  }
  const combo = modifiers.join('+');
  if (!(await holdModifiers(modifiers, true))) {
    await holdModifiers(modifiers, false);
    return {
      ok: false,
      error: `${combo} could not be held down, so the input was not sent — without them it would do something else`,
    };
  }
  for (const modifier of modifiers) modifiersDown.add(modifier);
  try {
    await sleep(MODIFIER_SETTLE_MS);
    await action();
    await sleep(MODIFIER_SETTLE_MS);
    return { ok: true };
  } finally {
    if (await holdModifiers(modifiers, false))
      for (const modifier of modifiers) modifiersDown.delete(modifier);
    else log.error(`could not release ${combo} — releaseAll will try again when the run ends`);
  }
}

export async function releaseAll(): Promise<void> {
  const modifiers = [...modifiersDown];
  modifiersDown.clear();
  if (modifiers.length > 0) {
    const released = await holdModifiers(modifiers, false);
    log.warn(
      `${released ? 'released' : 'could NOT release'} ${modifiers.join('+')}, still held when the run ended`,
    );
  }

  const buttons = heldButtons();
  buttonsDown.clear();
  const mouse = buttons.length > 0 ? systemMouse() : null;
  if (!mouse) return;
  for (const button of buttons) {
    try {
      await mouse.release(button);
      log.warn(`released a ${button} button that was still held`);
    } catch (error) {
      log.error(`could not release the ${button} button:`, error);
    }
  }
}
