// The features that may take words said to the agent before they become a run.
import { OrderedSlots, Slot } from '../../../shared/basics/slot.ts';

/** True when it has opened the study teacher for these words. */
export const studyTeacher = new Slot<(words: string, addressed: boolean) => boolean>('studyTeacher');

/** Playing a named song, then naming the one that plays. True when the sentence was taken. */
export const songRequests = new OrderedSlots<'play' | 'name', (sentence: string) => boolean>('songRequests', [
  'play',
  'name',
]);
