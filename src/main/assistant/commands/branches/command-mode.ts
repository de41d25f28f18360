// A dictation made with the command key over a selection is an instruction for rewriting it.
import { platform } from '../../../../platform/current.ts';
import type { TranscriptEntry } from '../../../../shared/data/transcript.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { logger } from '../../../core/log/logger.ts';
import type { BranchEnd, SpokenDictation } from '../../../dictation/branches/spoken-dictation.ts';
import { rememberLastTranscript } from '../../../dictation/session/last-transcript.ts';
import { runSelectionCommand } from './selection-command.ts';

const log = logger('command');

export async function finishCommandMode(dictation: SpokenDictation): Promise<BranchEnd> {
  const { settings, text, selection, target, focus, signal } = dictation;
  const { ok, message, instruction, after } = await runSelectionCommand({
    settings,
    instruction: text,
    selection,
    target,
    focus,
    signal,
  });
  signal.throwIfAborted();
  const store = (correctedText: string, outcome: string, tag: TranscriptEntry['tag'], what: string) =>
    dictation.storeEntry(
      {
        rawText: instruction,
        correctedText,
        intent: 'command',
        intentReason: `command mode: ${outcome}`,
        tag,
      },
      what,
    );

  if (ok) {
    dictation.showFinal(after);
    // Nothing changed on the screen, and the user should hear why.
    if (message !== instruction) dictation.showNotice(message);
    rememberLastTranscript(after);
    return { entry: store(after, instruction, 'command-mode', 'save the rewrite') };
  }
  log.warn(fillPlaceholders(message));
  dictation.showNotice(message);
  if (instruction) {
    store(instruction, 'not carried out', 'command-failed', 'keep the instruction');
    // A rewrite that could not be pasted is on the clipboard, as the notice says.
    if (!after) await platform().clipboard.writeText(instruction);
  }
  return {};
}
