// The hidden windows that sounds are measured in. There are at most two, and they close when nothing is left to do.
import type { AppWindow } from '../../../../platform/windows.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asRecord, asString } from '../../../../shared/basics/records.ts';
import { SECOND_MS, type Timer } from '../../../../shared/basics/time.ts';
import { unlessLost } from '../../../core/windows/unless-lost.ts';
import { grantMedia, revokeMedia } from '../../video-render/media/grants.ts';
import { videoSession } from '../../video-render/media/session.ts';

const POOL = 2;
const IDLE_MS = 20 * SECOND_MS;
export const JOB_TIMEOUT_MS = 120 * SECOND_MS;

const BLANK_PAGE = '<!doctype html><meta charset="utf-8"><title>Dorvane</title>';

interface Slot {
  window: AppWindow;
  isBusy: boolean;
  idle?: Timer;
}

let slots: Slot[] = [];
let waiting: (() => void)[] = [];
let isClosing = false;

async function loadBlank(window: AppWindow): Promise<void> {
  const loaded = new Promise<void>((resolve) => void window.on('loaded', resolve));
  window.load({ html: BLANK_PAGE });
  await unlessLost(window, loaded);
}

async function acquire(): Promise<Slot> {
  for (;;) {
    if (isClosing) throw new Error('the program is closing');
    slots = slots.filter(({ window }) => !window.isClosed());
    const free = slots.find(({ isBusy }) => !isBusy);
    if (free) {
      clearTimeout(free.idle);
      free.isBusy = true;
      return free;
    }
    if (slots.length < POOL) {
      const slot = { window: videoSession().openWindow({ name: 'sound-measure' }), isBusy: true };
      slots.push(slot);
      try {
        await loadBlank(slot.window);
        return slot;
      } catch (error) {
        release(slot, true);
        throw error;
      }
    }
    await new Promise<void>((resolve) => waiting.push(resolve));
  }
}

function release(slot: Slot, isBroken: boolean): void {
  slot.isBusy = false;
  if (isBroken) slot.window.close();
  if (!slot.window.isClosed()) slot.idle = setTimeout(() => slot.window.close(), IDLE_MS);
  waiting.shift()?.();
}

export interface JobOptions {
  signal?: AbortSignal;
  timeoutMs?: number;
}

/** Rejects when the time is over, or when the caller has stopped. */
function unlessLate<Result>(work: Promise<Result>, { signal, timeoutMs = JOB_TIMEOUT_MS }: JobOptions) {
  const late = Promise.withResolvers<never>();
  const timer = setTimeout(() => late.reject(new Error('measuring took too long')), timeoutMs);
  const stop = () => late.reject(new Error('stopped'));
  signal?.addEventListener('abort', stop, { once: true });
  if (signal?.aborted) stop();
  return Promise.race([work, late.promise]).finally(() => {
    clearTimeout(timer);
    signal?.removeEventListener('abort', stop);
  });
}

/**
 * Runs a script that reads one file. It answers with `{ value }` or `{ error }`, because a script's own failure loses
 * its words on some hosts. Rejects with a short reason for the user.
 */
export async function runJob(
  file: string,
  scriptFor: (address: string) => string,
  options: JobOptions = {},
): Promise<unknown> {
  const address = grantMedia(file);
  try {
    const slot = await acquire();
    let hasAnswered = false;
    try {
      const { window } = slot;
      const asked = unlessLost(window, window.evaluate(scriptFor(address)));
      const { value, error } = asRecord(await unlessLate(asked, options));
      hasAnswered = true;
      if (error !== undefined) throw new Error(asString(error) || 'it could not be measured');
      return value;
    } catch (error) {
      throw new Error(errorMessage(error).replace(/^Error:\s*/, ''), { cause: error });
    } finally {
      // A page that has not answered is lost, or still at work.
      release(slot, !hasAnswered);
    }
  } finally {
    revokeMedia([address]);
  }
}

/** Whatever is being measured is given up. */
export function closeMeasuringWindows(): void {
  isClosing = true;
  for (const { window, idle } of slots) {
    clearTimeout(idle);
    window.close();
  }
  slots = [];
  for (const wake of waiting.splice(0)) wake();
  isClosing = false;
}
