// Runs that were started from afar: where they came from, and what is said of one that waits for a yes.
import { cutText } from '../../text/cut.ts';
import { collapseSpaces } from '../../text/strings.ts';
import type { ConfirmCard } from '../confirm-card.ts';

export type RemoteOrigin = 'telegram' | 'claude' | 'schedule';

const REPORT_CHARS = 200;

/** What an outside assistant is told about the run that it started. */
export function waitingReport(card: Pick<ConfirmCard, 'title'> | null): {
  state: 'waiting_approval' | 'running';
  text: string;
} {
  if (!card) return { state: 'running', text: '' };
  return { state: 'waiting_approval', text: cutText(collapseSpaces(card.title), REPORT_CHARS) };
}
