// The program answers a press in a whole English sentence. This puts it into the user's language.
import { shownBy } from '../../kit/language/shown-sentences.ts';
import ANSWERS from './answers.ar.ts';

export const answerText = shownBy(ANSWERS);
