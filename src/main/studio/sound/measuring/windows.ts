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

interface Waiter {
  goOn: () => void;
  giveUp: () => void;
}

let waiting: Waiter[] = [];

async function loadBlank(window: AppWindow): Promise<void> {
  const loaded = new Promise<void>((resolve) => void window.on('loaded', resolve));
  window.load({ html: BLANK_PAGE });
  await unlessLost(window, loaded);
}

/** Resolves when it is this caller's turn to look for a window again. */
async function untilReleased(signal?: AbortSignal): Promise<void> {
  const { promise, resolve, reject } = Promise.withResolvers<void>();
  const waiter: Waiter = { goOn: resolve, giveUp: () => reject(new Error('stopped')) };
  waiting.push(waiter);
  signal?.addEventListener('abort', waiter.giveUp, { once: true });
  try {
    await promise;
  } finally {
    waiting = waiting.filter((other) => other !== waiter);
    signal?.removeEventListener('abort', waiter.giveUp);
  }
}

async function acquire(signal?: AbortSignal): Promise<Slot> {
  for (;;) {
    if (signal?.aborted) throw new Error('stopped');
    for (const { window } of slots) if (window.isCrashed()) window.close();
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
    await untilReleased(signal);
  }
}

function release(slot: Slot, isBroken: boolean): void {
  slot.isBusy = false;
  if (isBroken) slot.window.close();
  if (!slot.window.isClosed()) slot.idle = setTimeout(() => slot.window.close(), IDLE_MS);
  waiting.shift()?.goOn();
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
    const slot = await acquire(options.signal);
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
  for (const { giveUp } of waiting.splice(0)) giveUp();
  for (const { window, idle } of slots.splice(0)) {
    clearTimeout(idle);
    window.close();
  }
}
