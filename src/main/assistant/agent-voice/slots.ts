// The features that may take words said to the agent before they become a run.
import { Slot } from '../../../shared/basics/slot.ts';

/** True when it has opened the study teacher for these words. */
export const studyTeacher = new Slot<(words: string, addressed: boolean) => boolean>('studyTeacher');
