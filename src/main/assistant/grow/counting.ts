// Counts what the user does, as it happens.
import { addCounts, countEvent, emptyCounts, type Counts } from '../../../shared/grow/counts.ts';
import { addDays } from '../../../shared/grow/days.ts';
import { push } from '../../core/bridge/push.ts';
import { dateIsSure } from '../../core/store/sure-date.ts';
import { visibleMainWindow } from '../../core/windows/main-window.ts';
import { growFile, saveGrowFileSoon } from './grow-file.ts';
import { dayAt, todaysProgress } from './progress.ts';

/** Older days live on in the server's rows. */
const LOCAL_DAYS_KEPT = 45;

function tellMainWindow(counts: Counts): void {
  const window = visibleMainWindow();
  if (!window) return;
  const progress = todaysProgress(counts);
  const source = counts.dictations > 0 ? 'dictation' : counts.agent > 0 ? 'agent' : 'feature';
  if (progress.xp > 0) push(window, 'grow:xp', { source, ...progress });
  push(window, 'grow:changed');
}

/** Whether the event was one that counts. */
export function countEmitted(type: string, payload: unknown): boolean {
  const counts = countEvent(type, payload);
  if (!counts) return false;
  const { local } = growFile();
  const today = dayAt();
  local[today] = addCounts(local[today] ?? emptyCounts(), counts);
  const oldestKept = addDays(today, -LOCAL_DAYS_KEPT);
  const old = Object.keys(local).filter((day) => day < oldestKept);
  if (old.length > 0 && dateIsSure()) for (const day of old) delete local[day];
  saveGrowFileSoon();
  tellMainWindow(counts);
  return true;
}
