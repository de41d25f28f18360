// Nothing calls it yet: what an editor page could undo. It lasts as long as the program runs.
import type { EDL } from '../../../../shared/video/footage/edl.ts';

const MOST_STEPS = 50;

interface History {
  undo: EDL[];
  redo: EDL[];
  /** How many exports from the editor have ended well. */
  saves: number;
}

const histories = new Map<string, History>();

export function historyOf(id: string): History {
  const history = histories.get(id) ?? { undo: [], redo: [], saves: 0 };
  histories.set(id, history);
  return history;
}

export function noteStep(before: EDL): void {
  const history = historyOf(before.id);
  history.undo = [...history.undo, before].slice(-MOST_STEPS);
  history.redo = [];
}
