// Reads what the user has selected in another program: press Copy, watch the clipboard, then put it back.
import { platform } from '../../../platform/current.ts';
import { oneAtATime } from '../../../shared/basics/in-turn.ts';
import { sleep } from '../../../shared/basics/time.ts';
import { logger } from '../../core/log/logger.ts';
import { getFocusContext, getSelectedText } from '../../core/win32/focus.ts';
import { restoreClipboard, snapshotClipboard } from './clipboard-snapshot.ts';
import { sendCopyKeystroke } from './keys/keystrokes.ts';

const log = logger('selection');

/** While the clipboard still holds this, nothing has been copied. */
const SELECTION_PROBE = '\u0002TALLOWIN-SELECTION\u0003';
const SELECTION_POLL_MS = 20;
const DEFAULT_WAIT_MS = 500;

const inTurn = oneAtATime();

/** The clipboard's text when the wait ends. An empty one is waited out: a program empties it before it copies. */
async function awaitCopy(timeoutMs: number): Promise<string> {
  const deadline = Date.now() + timeoutMs;
  let text = SELECTION_PROBE;
  while ((text === SELECTION_PROBE || text === '') && Date.now() < deadline) {
    await sleep(SELECTION_POLL_MS);
    try {
      text = await platform().clipboard.readText();
    } catch {
      break;
    }
  }
  return text;
}

/** With nothing selected in it, Ctrl+C would end the program that runs there. Null in front of anything else. */
async function selectedInTerminal(): Promise<string | null> {
  const { clipboard } = platform();
  if (clipboard.selectedInTerminal) return clipboard.selectedInTerminal();
  if ((await getFocusContext())?.kind !== 'terminal') return null;
  return (await getSelectedText())?.text ?? '';
}

async function capture(timeoutMs: number): Promise<string> {
  const inTerminal = await selectedInTerminal();
  if (inTerminal !== null) return inTerminal;
  const snapshot = await snapshotClipboard();
  if (!snapshot.restorable) {
    log.warn('the clipboard holds formats this app cannot rebuild — they will not survive this command');
  }
  try {
    await platform().clipboard.writeText(SELECTION_PROBE);
  } catch (error) {
    log.error('could not write the probe:', error);
    return '';
  }
  const copied = (await sendCopyKeystroke()) ? await awaitCopy(timeoutMs) : SELECTION_PROBE;
  await restoreClipboard(snapshot, copied);
  return copied === SELECTION_PROBE ? '' : copied;
}

/** The empty text when nothing is selected or nothing could be copied. Never rejects. */
export function captureSelection(timeoutMs = DEFAULT_WAIT_MS): Promise<string> {
  // One at a time, or the second would take the first one's probe for the user's clipboard.
  return inTurn(() => capture(timeoutMs));
}
