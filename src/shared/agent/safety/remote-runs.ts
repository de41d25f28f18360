// How runs that were started from afar are approved: by the same security level as any other, on more channels.
import { cutText } from '../../text/cut.ts';
import { collapseSpaces } from '../../text/strings.ts';
import type { ConfirmCard } from '../confirm-card.ts';

export type RemoteOrigin = 'telegram' | 'claude' | 'schedule';

const REPORT_CHARS = 200;

/** Only for a run that nobody watches and that its starter did not put under the security level. */
export function confirmationsSkipped(run: { unattended?: boolean; approvals?: string }): boolean {
  return run.unattended === true && run.approvals !== 'level';
}

/** What an outside assistant is told about the run that it started. */
export function waitingReport(card: Pick<ConfirmCard, 'title'> | null): {
  state: 'waiting_approval' | 'running';
  text: string;
} {
  if (!card) return { state: 'running', text: '' };
  return { state: 'waiting_approval', text: cutText(collapseSpaces(card.title), REPORT_CHARS) };
}
