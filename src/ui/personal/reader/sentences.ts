// What the main process says of books and voices, in words for the reader and in the reader's language.
import { useCallback } from 'react';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { shownBy } from '../../kit/language/shown-sentences.ts';

const CHECK_CONNECTION = phrase(
  'Could not download the voice — check the connection, then press play again.',
);
const TRY_LATER = phrase('The book catalogue does not answer at the moment. Try again in a few minutes.');
const NO_BOOK = phrase('The book could not be downloaded. Check the connection, then try again.');

/** What is said, and what is shown. Nothing else speaks in place of the voice here, whatever the agent does. */
const SHOWN = {
  'Could not download the voice — check the connection and try again. Until then the Windows voice is used.':
    CHECK_CONNECTION,
  'Could not download the {language} voice — check the connection and try again.': CHECK_CONNECTION,
  'The downloaded voice was damaged and is being fetched again. The Windows voice is used until it is ready.':
    phrase('The downloaded voice was damaged. Press play to fetch it again.'),
  'The voice could not be loaded. It will try again by itself; until then the Windows voice is used.': phrase(
    'The voice could not be loaded. Press play to try again.',
  ),
  'There is not enough disk space for the voice (it needs about 330 MB).': phrase(
    'There is not enough disk space for the voice (it needs about 330 MB).',
  ),
  'There is not enough disk space for the {language} voice.': phrase(
    'There is not enough disk space for the voice.',
  ),

  'Starting…': phrase('Getting the voice ready…'),
  'Downloading the voice…': phrase('Downloading the voice…'),
  'Downloading the voice — {percent}% ({loaded} of {total} MB)': phrase(
    'Downloading the voice, once: {percent}% ({loaded} of {total} MB)',
  ),
  'Downloading the voice — {percent}%': phrase('Downloading the voice, once: {percent}%'),
  'Downloading the {language} voice… {percent}%': phrase('Downloading the voice, once: {percent}%'),
  'Downloading the {language} voice…': phrase('Downloading the voice…'),
  'The download was interrupted. Trying again…': phrase('The download was interrupted. Trying again…'),
  'The downloaded voice was damaged. Fetching it again…': phrase(
    'The downloaded voice was damaged. Fetching it again…',
  ),
  'The downloaded voice was incomplete. Fetching it again…': phrase(
    'The downloaded voice was incomplete. Fetching it again…',
  ),

  'the book catalogue answered {status}': TRY_LATER,
  'the book catalogue did not answer in time': TRY_LATER,
  'could not reach the book catalogue — {reason}': phrase(
    'The book catalogue cannot be reached. Check the connection, then try again.',
  ),
  'the download answered {status}': NO_BOOK,
  'the download timed out': NO_BOOK,
  'the download was empty': NO_BOOK,
  'could not download that — {reason}': NO_BOOK,
  'could not save that to {folder} — {reason}': phrase('The book could not be saved in {folder}. {reason}'),
  '{name} could not be opened.': phrase('{name} could not be opened.'),
  '{name} could not be read — {reason}': phrase('{name} could not be read: {reason}'),
  '{name} cannot be read aloud: {reason}. Try searching for the title above — a copy with real text in it will read, and will remember your place.':
    phrase(
      '{name} cannot be read aloud: {reason}. Try searching for the title above — a copy with real text in it will read, and will remember your place.',
    ),
  '{name} is not a kind of file this can read aloud.': phrase(
    '{name} is not a kind of file this can read aloud.',
  ),
  'There is no readable text in {name}.': phrase('There is no readable text in {name}.'),
};

const show = shownBy(SHOWN);

export function useReaderSentence(): (sentence: string) => string {
  const t = useTranslate();
  return useCallback((sentence) => show(sentence, t), [t]);
}
