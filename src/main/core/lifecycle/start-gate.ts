// Whether work that stands for the user, such as a run or a meeting's notes, can start at the moment.
import { hasAgreed } from '../account/credentials.ts';
import { appLocked } from './app-lock.ts';

/** Why nothing can start, for the log; null when it can. */
export function startRefusal(): string | null {
  if (!hasAgreed()) return 'this machine is not signed in and agreed';
  return appLocked() ? 'Dorvane must be updated first' : null;
}
