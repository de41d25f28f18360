// How the user wants to be talked to, how they write, and what their other assistants know about them.
import { combinedUndo, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import { HOUR_MS, type Timer } from '../../../shared/basics/time.ts';
import { promptSources } from '../../agent/loop/links.ts';
import { voiceReady } from '../../agent/memory/writing-tasks.ts';
import { onAccountDeleted } from '../../core/account/operations.ts';
import { registerStyleHandlers } from './handlers.ts';
import { personaLost, personaReady, personaNoteRun } from './persona/persona.ts';
import { hasWritingVoice, writingVoiceLost } from './voice/writing-voice.ts';

export { refreshDailyPersona } from './persona/persona.ts';
export { refreshWeeklyVoice } from './voice/writing-voice.ts';

let runCheck: Timer | undefined;

/** Gives its own undo, for a process that outlives the program. */
export function registerStyle(): Unsubscribe {
  registerStyleHandlers();
  const undos = [
    promptSources.personaReady.fill(personaReady),
    voiceReady.fill(hasWritingVoice),
    onAccountDeleted(() => {
      personaLost();
      writingVoiceLost();
    }),
  ];
  return combinedUndo(undos);
}

export function startStyle(): void {
  runCheck ??= setInterval(personaNoteRun, HOUR_MS);
}

export function stopStyle(): void {
  clearInterval(runCheck);
  runCheck = undefined;
}
