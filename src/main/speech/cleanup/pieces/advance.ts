// Does whatever has become possible since a piece, a seam repair or an early pass came back.
import { applyHeals, healWindows } from '../seams/heal-windows.ts';
import { stitch } from '../seams/stitch.ts';
import { maybeCheck, maybePreClean } from './early-passes.ts';
import { startHeal } from './seam-repair.ts';
import type { ChunkSession } from './session.ts';
import { tellPartial } from './slots.ts';

export function advance(session: ChunkSession): void {
  const parts = session.contiguousParts();
  if (session.closed || parts.length === 0) return;
  const { text, seams } = stitch(parts, { quiet: true, language: session.language });
  tellPartial(session.id, text);
  // The listener may have ended the dictation.
  if (session.closed) return;

  const again = () => advance(session);
  const windows = healWindows(text, seams);
  for (const window of windows) if (window.settled) startHeal(session, window, again);

  // What follows a seam that is still to be repaired may change, so the early passes stop in front of it.
  const settled = applyHeals(text, windows, (window) => session.heals.get(window.text), true).text;
  maybePreClean(session, settled, parts.length, again);
  maybeCheck(session, settled, again);
}
