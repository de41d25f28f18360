// Copies what the user has selected in another program, for good or only to read it. Either way the clipboard tells
// whether anything arrived.
import { platform } from '../../../platform/current.ts';
import { oneAtATime } from '../../../shared/basics/in-turn.ts';
import { sleep } from '../../../shared/basics/time.ts';
import { logger } from '../../core/log/logger.ts';
import { getFocusContext, getSelectedText } from '../../core/win32/focus.ts';
import { restoreClipboard, snapshotClipboard } from './clipboard-snapshot.ts';
import { sendChord, sendCopyKeystroke } from './keys/keystrokes.ts';

const log = logger('selection');

/** While the clipboard still holds this, nothing has been copied. */
const SELECTION_PROBE = '\u0002TALLOWIN-SELECTION\u0003';
const SELECTION_POLL_MS = 20;
const DEFAULT_WAIT_MS = 500;
/** For a slow program as well. Whoever asked for a copy can wait to hear that there is none. */
const COPY_WAIT_MS = 1500;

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

async function writeProbe(): Promise<boolean> {
  try {
    await platform().clipboard.writeText(SELECTION_PROBE);
    return true;
  } catch (error) {
    log.error('could not write the probe:', error);
    return false;
  }
}

async function capture(timeoutMs: number): Promise<string> {
  const inTerminal = await selectedInTerminal();
  if (inTerminal !== null) return inTerminal;
  const snapshot = await snapshotClipboard();
  if (!snapshot.restorable) {
    log.warn('the clipboard holds formats this app cannot rebuild — they will not survive this command');
  }
  if (!(await writeProbe())) return '';
  const copied = (await sendCopyKeystroke()) ? await awaitCopy(timeoutMs) : SELECTION_PROBE;
  await restoreClipboard(snapshot, copied);
  return copied === SELECTION_PROBE ? '' : copied;
}

async function copyWith(chord: string): Promise<boolean> {
  const inTerminal = await selectedInTerminal();
  if (inTerminal !== null) {
    if (!inTerminal) return false;
    await platform().clipboard.writeText(inTerminal);
    return true;
  }
  const snapshot = await snapshotClipboard();
  // Where nothing is selected, the user keeps what they had copied before.
  if (!snapshot.restorable || !(await writeProbe())) return sendChord(chord);
  const copied = (await sendChord(chord)) ? await awaitCopy(COPY_WAIT_MS) : SELECTION_PROBE;
  if (copied !== SELECTION_PROBE) return true;
  await restoreClipboard(snapshot, SELECTION_PROBE);
  return false;
}

/** The empty text when nothing is selected or nothing could be copied. Never rejects. */
export function captureSelection(timeoutMs = DEFAULT_WAIT_MS): Promise<string> {
  // One at a time, or the second would take the first one's probe for the user's clipboard.
  return inTurn(() => capture(timeoutMs));
}

/** Presses a chord that copies or cuts. False when nothing has arrived on the clipboard, which is then as it was. */
export function copySelection(chord: string): Promise<boolean> {
  return inTurn(() => copyWith(chord));
}
