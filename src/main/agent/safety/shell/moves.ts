// Whether the commands after a `cd` run in its folder. It may fail or be skipped, and in a pipeline or in the background it
// moves only a shell of its own: the others then run where the line already was.
import { isFolder } from '../../../core/store/file-facts.ts';

interface Move {
  folder: string;
  /** What joins it to the command before it. Empty, or ";", where it runs in any case. */
  before: string;
  /** What joins the commands from it on. */
  after: readonly string[];
  /** An earlier part of the line may have taken the folder away. */
  mayBeGone?: boolean;
}

export function movesAllThatFollow({ folder, before, after, mayBeGone = false }: Move): boolean {
  const [next = ''] = after;
  if (after.length === 0) return true;
  // Then they only run once it has moved them.
  if (!before.includes('|') && next === '&&' && after.every((sign) => /^(?:&&|\|&?)$/.test(sign)))
    return true;
  // A folder that may not be entered has no "." in it.
  return /^;?$/.test(before) && /^(?:;?|&&|\|\|)$/.test(next) && !mayBeGone && isFolder(`${folder}/.`);
}
