// Erases the last sentence of what was dictated, where it still stands right before the cursor.
import { sentenceStart } from '../../../shared/text/sentences.ts';
import { getForegroundWindow } from '../../core/win32/focus.ts';
import { pressBackspace } from '../../core/win32/keys.ts';
import { forgetLanded, lastLanded, noteLanded } from './set-apart.ts';

/** False when nothing was erased. */
export async function takeBackSentence(): Promise<boolean> {
  const window = (await getForegroundWindow())?.hwnd;
  const text = window ? lastLanded(window) : '';
  if (!window || !text) return false;
  const start = sentenceStart(text, text.trimEnd().length);
  const [rest, sentence] = [text.slice(0, start), text.slice(start)];
  // One key press erases a whole character, however many units it takes.
  if (!(await pressBackspace([...sentence].length))) return false;
  if (rest) noteLanded(window, rest);
  else forgetLanded();
  return true;
}
