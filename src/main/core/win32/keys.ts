// Typing, pressing keys and pasting through the helper. Each is announced to the echo gate on its way.
import { clamp } from '../../../shared/basics/numbers.ts';
import { asNumber, isFiniteNumber } from '../../../shared/basics/records.ts';
import { encodeHelperArg, HELPER_COMMANDS } from './commands.ts';
import { exchange, query } from './helper.ts';
import { readTexts, succeeded } from './replies.ts';

const MAX_REPEAT = 200;
/** Much more than most programs take, for the helper waits until a slow one has them all. */
const MS_PER_CHARACTER = 10;
const HOLDABLE_MODIFIERS = new Set(['ctrl', 'shift', 'alt']);

/** "unknown": some or all of the text may have gone in, so it must not be sent again by any means. */
export type TypingOutcome = 'typed' | 'not-typed' | 'unknown';

export interface Typing {
  outcome: TypingOutcome;
  /** What the window has not got, where it is known how far the typing came. */
  rest?: string;
}

/** It stops once another window comes to the front than the one with that handle, or the one that is there now. */
export async function typeInto(window: number | 'front', text: string): Promise<Typing> {
  if (!text) return { outcome: 'typed' };
  const target = window ? `|${window}` : '';
  const timeoutMs = HELPER_COMMANDS.type.timeoutMs + text.length * MS_PER_CHARACTER;
  const { sent, reply } = await exchange('type', encodeHelperArg(text) + target, timeoutMs);
  if (succeeded('type', reply)) return { outcome: 'typed' };
  if (reply?.partial !== true) return { outcome: sent && !reply ? 'unknown' : 'not-typed' };
  const { landed } = reply;
  return { outcome: 'unknown', ...(isFiniteNumber(landed) && { rest: text.slice(landed) }) };
}

export async function attemptTyping(text: string, window: number | 'front' = 0): Promise<TypingOutcome> {
  return (await typeInto(window, text)).outcome;
}

/** A line feed presses Enter. */
export async function typeText(text: string): Promise<boolean> {
  return (await attemptTyping(text)) === 'typed';
}

export async function pressBackspace(count: number): Promise<boolean> {
  return count <= 0 || succeeded('backspace', await query('backspace', String(Math.round(count))));
}

export async function sendCopy(): Promise<boolean> {
  return succeeded('copy', await query('copy'));
}

/**
 * Keeps a key that is held down from typing on into the program in front. Resolves once it has come up, with the number
 * of key presses that the program did not get; null when nobody knows.
 */
export async function holdBackKey(key: string): Promise<number | null> {
  const { sent, reply } = await exchange('holdback', key);
  return sent ? reply && asNumber(reply.kept) : 0;
}

/** From now on the program in front gets none of these chords, and gets back those of the last call. */
export async function takeChords(chords: readonly string[]): Promise<string[]> {
  return readTexts((await query('shortcuts', chords.join('|')))?.taken);
}

/** `chord` is key names joined by "+": "ctrl+shift+t", "escape", "mediaplaypause". */
export async function pressKeys(chord: string, repeat = 1): Promise<boolean> {
  if (!chord) return false;
  const times = clamp(Math.round(asNumber(repeat, 1)), 1, MAX_REPEAT);
  return succeeded(`keys "${chord}"`, await query('keys', `${times}|${chord}`));
}

export async function holdModifiers(modifiers: readonly string[], down: boolean): Promise<boolean> {
  const held = modifiers.filter((name) => HOLDABLE_MODIFIERS.has(name)).join('+');
  if (!held) return true;
  const edge = down ? 'down' : 'up';
  return succeeded(`mods ${edge} "${held}"`, await query('mods', `${edge}|${held}`));
}

/** Pastes only while that window is still in front; without one, into whatever has the focus. */
export async function pasteInto(
  hwnd?: number | null,
): Promise<{ ok: boolean; focusChanged: boolean; answered: boolean }> {
  const reply = await query('pasteinto', String(hwnd ?? 0));
  return {
    ok: succeeded('pasteinto', reply),
    focusChanged: reply?.focusChanged === true,
    answered: reply !== null,
  };
}

export async function activateAndPaste(hwnd?: number | null): Promise<{ ok: boolean; activated: boolean }> {
  const reply = await query('activatepaste', String(hwnd ?? 0));
  return { ok: succeeded('activatepaste', reply), activated: reply?.activated === true };
}

export async function capsLockOn(): Promise<boolean | null> {
  const on = (await query('capsstate'))?.on;
  return typeof on === 'boolean' ? on : null;
}
