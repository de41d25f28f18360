// The leaderboard. Its rows are for the page alone, and pass through as they came.
import { asRecord, oneOf, toText } from '../../../shared/basics/records.ts';
import { BOARD_TABS, type BoardAnswer } from '../../../shared/grow/board.ts';
import { noteUse } from '../../core/telemetry/usage.ts';
import { askServer, HOSTED_ONLY, isSignedIn } from './requests.ts';

export async function fetchBoard(tab: unknown): Promise<BoardAnswer> {
  if (!isSignedIn()) return { ok: false, reason: 'signed_out' };
  const { ok, status, body } = await askServer(`/api/grow/board?tab=${oneOf(tab, BOARD_TABS, 'streak')}`);
  if (status === 0 || (ok && body === undefined)) return { ok: false, reason: 'offline' };
  const board = asRecord(body);
  if (!ok || !Array.isArray(board.rows))
    return { ok: false, reason: 'unavailable', hostedOnly: status === HOSTED_ONLY };
  noteUse('habit', `board:${toText(board.tab)}`);
  return { ok: true, board };
}

export async function hideFromBoard(hidden: boolean): Promise<boolean> {
  const { ok } = await askServer('/api/grow/board/prefs', { hidden });
  if (ok) noteUse('habit', hidden ? 'board_hidden' : 'board_shown');
  return ok;
}
