// Reading books, pages and selections aloud, with the place kept.
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { DEFAULT_VOICE } from '../../../shared/speech/voices.ts';
import { registerTools } from '../../agent/tools/registry.ts';
import { settingsEffects } from '../../core/store/settings-effects.ts';
import { spokenBranches } from '../../dictation/slots.ts';
import { readAloudKey } from '../../shell/hotkeys/slots.ts';
import { holdReading as holdReadingSlot } from '../../speech/quiet/own-sound.ts';
import { registerReaderHandlers } from './handlers.ts';
import { readAloudBranch, readAloudFromHotkey, readerControlBranch } from './spoken/act.ts';
import { holdReading, setVoice } from './session/session.ts';
import { READER_TOOLS } from './tools/reader-tools.ts';

export { shutdownReading } from './session/session.ts';

/** Gives the undo of its tools, for a process that outlives the program. */
export function registerReader(): Unsubscribe {
  registerReaderHandlers();
  readAloudKey.fill(readAloudFromHotkey);
  holdReadingSlot.fill(holdReading);
  settingsEffects.fill('readerVoice', ({ readVoice }) => setVoice(readVoice.trim() || DEFAULT_VOICE));
  spokenBranches.fill('readerControl', readerControlBranch);
  spokenBranches.fill('readAloud', readAloudBranch);
  return registerTools(READER_TOOLS);
}
