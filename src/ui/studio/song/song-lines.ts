// What the circle says of a song, in words for the person and in the interface's language.
import { phrase } from '../../kit/language/phrase.ts';
import { shownBy } from '../../kit/language/shown-sentences.ts';

const TRY_LATER = phrase('Shazam does not answer at the moment. Try again in a few minutes.');
const NOT_HEARD = phrase('I could not listen to this PC or the microphone');
const NOT_NAMED = phrase('That one could not be named');
const NOT_YET = phrase('The words of songs cannot be heard yet. Try again in a few minutes.');
const NO_WAY = phrase(
  'Nothing here can name a song yet. Allow web lookups in Settings, or choose your music folder.',
);

export const showSongLine = shownBy({
  'Listening…': phrase('Listening…'),
  'Finding "{words}"…': phrase('Finding "{words}"…'),
  Stopped: phrase('Stopped'),

  'This is {title} by {artist} — putting it on': phrase('This is {title} by {artist} — putting it on'),
  'This is {title} by {artist}. Now playing {song} on {player}': phrase(
    'This is {title} by {artist}. Now playing {song} on {player}',
  ),
  'This is {title} by {artist} — {reason}': phrase('This is {title} by {artist} — {reason}'),
  'This is {title} by {artist}': phrase('This is {title} by {artist}'),
  'This might be {title} by {artist}': phrase('This might be {title} by {artist}'),
  'This sounds like {title} by {artist}': phrase('This sounds like {title} by {artist}'),
  'it is already playing': phrase('it is already playing'),
  'opened in your browser — press play': phrase('opened in your browser — press play'),
  'opened in your browser, where play was pressed': phrase('opened in your browser, where play was pressed'),
  'could not open a player': phrase('could not open a player'),

  'Shazam could not be reached — {reason}': phrase(
    'Shazam cannot be reached. Check the connection, then try again.',
  ),
  'Shazam answered {status}': TRY_LATER,
  'Shazam did not answer within {time}': TRY_LATER,
  "Shazam's answer was not readable": TRY_LATER,
  "Shazam's answer had an unexpected shape": TRY_LATER,
  'Shazam did not recognise this song': phrase('Shazam did not recognise this song'),
  'Shazam did not recognise it. Play it louder or closer to the microphone': phrase(
    'Shazam did not recognise it. Play it louder or closer to the microphone',
  ),
  'Play it louder or closer to the microphone': phrase('Play it louder or closer to the microphone'),
  'Nothing is playing on this PC. Play it louder or closer to the microphone': phrase(
    'Nothing is playing on this PC. Play it louder or closer to the microphone',
  ),
  'Nothing is playing on this PC, and the microphone could not be opened': phrase(
    'Nothing is playing on this PC, and the microphone could not be opened',
  ),
  "I could not hear this PC's sound, and the microphone heard nothing. Play it louder or closer to the microphone":
    phrase(
      "I could not hear this PC's sound, and the microphone heard nothing. Play it louder or closer to the microphone",
    ),
  [NOT_HEARD]: NOT_HEARD,
  'no music folder — skipped': NO_WAY,
  'could not name that one': NOT_NAMED,
  'the offline recogniser could not start — {fault}': NOT_NAMED,
  'the offline recogniser is still downloading ({model})': NOT_YET,
  'the offline recogniser is not loaded yet; it is warming up now, so try again in a moment': NOT_YET,
  'I heard something but could not place it': phrase('I heard something but could not place it'),
  'the song lookup gave up — try that again': phrase('That took too long. Try it again.'),
  'the song lookup failed — nothing was changed': phrase('That did not work this time.'),
});
