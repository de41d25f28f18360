// Has each broken seam of a session repaired once: while the user talks if possible, else at the release.
import { within } from '../../../../shared/basics/time.ts';
import { logger } from '../../../core/log/logger.ts';
import { healSeams } from '../seams/heal-seams.ts';
import { applyHeals, type HealWindow, healWindows } from '../seams/heal-windows.ts';
import type { StitchResult } from '../seams/stitch.ts';
import type { ChunkSession } from './session.ts';

const log = logger('chunks');

const HEAL_WINDOW_TIMEOUT_MS = 5000;
const HEAL_RELEASE_WAIT_MS = 700;

export interface ReleaseRepairs {
  text: string;
  windows: number;
  /** How many of the windows were done while the user was talking. */
  early: number;
  changed: number;
  waitedMs: number;
}

export function startHeal(session: ChunkSession, { text, seams }: HealWindow, onSettled?: () => void): void {
  const { settings, heals, healing } = session;
  if (!settings || heals.has(text) || healing.has(text)) return;
  const startedAt = Date.now();
  const when = session.closed ? 'at the release' : 'while the user was still talking';
  const cancel = new AbortController();
  const timer = setTimeout(() => cancel.abort(), HEAL_WINDOW_TIMEOUT_MS);

  const result = healSeams(settings, text, cancel.signal).then((answer) => {
    clearTimeout(timer);
    const repair = answer.trim();
    const changed = repair !== '' && repair !== text;
    heals.set(text, changed ? repair : null);
    healing.delete(text);
    const outcome = `${text.length} chars, ${changed ? 'changed' : 'nothing to change'}`;
    log.info(`seam repair at piece ${seams.join(', ')} in ${Date.now() - startedAt}ms (${outcome}) ${when}`);
    return onSettled?.();
  });
  healing.set(text, { result, cancel });
}

/** A window whose repair does not come in time keeps its stitched words. */
export async function healAtRelease(session: ChunkSession, stitched: StitchResult): Promise<ReleaseRepairs> {
  const windows = healWindows(stitched.text, stitched.seams, { final: true });
  const early = windows.filter(({ text }) => session.heals.has(text)).length;
  for (const window of windows) startHeal(session, window);

  const startedAt = Date.now();
  const running = windows.flatMap(({ text }) => session.healing.get(text) ?? []);
  await within(HEAL_RELEASE_WAIT_MS, Promise.all(running.map(({ result }) => result)), null);
  const waitedMs = running.length > 0 ? Date.now() - startedAt : 0;

  const { text, healed } = applyHeals(stitched.text, windows, (window) => session.heals.get(window.text));
  return { text, windows: windows.length, early, changed: healed, waitedMs };
}
