// What the main process says of books and voices, in the reader's language.
import { shownBy } from '../../kit/language/shown-sentences.ts';
import SENTENCES from './sentences.ar.ts';

export const showSentence = shownBy(SENTENCES);
