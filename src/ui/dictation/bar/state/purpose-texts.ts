// What the bar says of each kind of dictation: on its chip, on the button that ends it, and while the words are worked on.
import type { DictationPurpose } from '../../../../shared/panels/bar.ts';
import { phrase } from '../../../kit/language/phrase.ts';

interface PurposeTexts {
  chip: string;
  finish: string;
  working: string;
  /** In place of the number of words that were typed. */
  done?: string;
}

export const PURPOSE_TEXTS: Record<DictationPurpose, PurposeTexts> = {
  type: {
    chip: phrase('Type'),
    finish: phrase('Finish and type it'),
    working: phrase('Writing it down'),
  },
  note: {
    chip: phrase('Note'),
    finish: phrase('Save'),
    working: phrase('Saving the note'),
  },
  command: {
    chip: phrase('Command'),
    finish: phrase('Finish and change the selected text'),
    working: phrase('Changing the text'),
    done: phrase('Changed the text'),
  },
  code: {
    chip: phrase('Code'),
    finish: phrase('Finish and write the code'),
    working: phrase('Writing the code'),
  },
};
