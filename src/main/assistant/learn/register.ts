// Learning a job that the user shows, and the cue that opens the study page. See docs/abilities/skills.md.
import { combinedUndo, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import { broadcastAll } from '../../core/bridge/push.ts';
import { noteLearnNarration as narrationSlot } from '../../dictation/slots.ts';
import { learnKeys } from '../../shell/hotkeys/slots.ts';
import { studyTeacher } from '../agent-voice/slots.ts';
import { noteLearnNarration, noteLearnPointer } from './evidence.ts';
import { registerLearnHandlers } from './handlers.ts';
import { showLearnPanel } from './panel.ts';
import { learnState, onLearnState } from './recording.ts';
import { abandonLearning, pauseLearning, startLearning } from './session.ts';
import { maybeOpenStudy } from './study.ts';

function keyState(): 'idle' | 'recording' | 'paused' {
  const { running, paused } = learnState();
  if (!running) return 'idle';
  return paused ? 'paused' : 'recording';
}

/** Gives its own undo, for a process that outlives the program. */
export function registerLearn(): Unsubscribe {
  const undos = [
    ...registerLearnHandlers(),
    onLearnState((state) => {
      showLearnPanel(state);
      broadcastAll('learn:state', state);
    }),
    learnKeys.fill({
      state: keyState,
      start: async () => startLearning(),
      pause: () => pauseLearning(true),
      resume: () => pauseLearning(false),
      notePointer: noteLearnPointer,
    }),
    narrationSlot.fill(noteLearnNarration),
    studyTeacher.fill(maybeOpenStudy),
  ];
  return combinedUndo(undos);
}

export const stopLearn = abandonLearning;
