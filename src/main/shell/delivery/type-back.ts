// A dictation that is transcribed late may still be typed, but only where nothing can have changed meanwhile.
import { MINUTE_MS } from '../../../shared/basics/time.ts';
import type { ForegroundWindow } from '../../../shared/focus/focus-context.ts';
import { facts, logger } from '../../core/log/logger.ts';
import { getSettings } from '../../core/store/settings.ts';
import { getForegroundWindow } from '../../core/win32/focus.ts';
import { liveness } from '../hotkeys/hook/liveness.ts';
import { deliverTranscript } from './deliver-transcript.ts';

const log = logger('recovery');

const TYPE_BACK_WINDOW_MS = 3 * MINUTE_MS;

/** Where a dictation was spoken into. */
export interface RecoveryAddress {
  hwnd: number;
  process: string;
  isPassword: boolean;
  endedAt: number;
}

const refuse = (why: string) => ({ ok: false, why });

export function mayTypeRecovered(
  address: RecoveryAddress | null | undefined,
  front: Pick<ForegroundWindow, 'hwnd'> | null,
  lastKeyDownAt: number,
  now: number,
): { ok: boolean; why: string } {
  if (!address || !(address.hwnd > 0)) return refuse('it had no field to go back to');
  if (address.isPassword) return refuse('it was spoken into a password field');
  const age = now - address.endedAt;
  if (!(age >= 0 && age <= TYPE_BACK_WINDOW_MS)) return refuse('it is too long since it was spoken');
  if (!front || front.hwnd <= 0) return refuse('the window in front could not be read');
  if (front.hwnd !== address.hwnd) return refuse('a different window is in front now');
  if (lastKeyDownAt > address.endedAt) return refuse('a key was pressed since');
  return { ok: true, why: 'the same field is in front and nothing was typed since' };
}

/** True when the text went into a field. Otherwise the caller puts it on the clipboard. */
export async function typeRecovered(
  text: string,
  address: RecoveryAddress | null | undefined,
): Promise<boolean> {
  const front = await getForegroundWindow();
  const { ok, why } = mayTypeRecovered(address, front, liveness.lastKeyDownAt, Date.now());
  if (!ok) {
    log.info(`not typing the recovered dictation back — ${why}; it goes on the clipboard`);
    return false;
  }
  const result = await deliverTranscript(text, getSettings().deliveryMode);
  log.info(`typed back — ${facts(result)}`);
  return result.ok && !result.clipboardOnly;
}
