// The features that may take words said to the agent before they become a run.
import { Slot } from '../../../shared/basics/slot.ts';
import type { PageRoute } from '../../core/windows/main-window.ts';

/** True when it has opened the study teacher for these words. */
export const studyTeacher = new Slot<(words: string, addressed: boolean) => boolean>('studyTeacher');

/** A page of Dorvane's own that somebody asks to see. */
export interface PageAskedFor {
  /** As it was said. */
  name: string;
  title: string;
  route: PageRoute;
}

export const ownPages = new Slot<(sentence: string) => PageAskedFor | undefined>('ownPages');
