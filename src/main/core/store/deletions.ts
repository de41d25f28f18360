// What the user deletes is gone from its file at once. The way back is held in memory, for as long as a page offers it.
import { asString } from '../../../shared/basics/records.ts';
import { MINUTE_MS } from '../../../shared/basics/time.ts';
import { handle } from '../bridge/handle.ts';

/** Longer than any page offers it. */
const HELD_MS = MINUTE_MS;

const waysBack = new Map<string, () => unknown>();

export function holdWayBack(id: string, putBack: () => unknown): void {
  waysBack.set(id, putBack);
  setTimeout(() => {
    if (waysBack.get(id) === putBack) waysBack.delete(id);
  }, HELD_MS).unref();
}

interface DeletableList<Row, Answer> {
  list: () => readonly Row[];
  remove: (id: string) => Answer;
  /** The index is where it stood. */
  putBack: (row: Row, index: number) => unknown;
}

/** Holds no way back for what is still there afterwards: incognito changes some lists not at all. */
export function deleteWithWayBack<Row extends { id: string }, Answer>(
  id: string,
  { list, remove, putBack }: DeletableList<Row, Answer>,
): Answer {
  const index = list().findIndex((row) => row.id === id);
  const row = list()[index];
  const answer = remove(id);
  if (row && !list().some((other) => other.id === id)) holdWayBack(id, () => putBack(row, index));
  return answer;
}

export function registerDeletions(): void {
  handle('deletions:can-undo', (id) => waysBack.has(asString(id)));
  handle('deletions:undo', async (id) => {
    const putBack = waysBack.get(asString(id));
    if (!putBack) throw new Error('That can no longer be brought back.');
    await putBack();
    waysBack.delete(asString(id));
  });
}
