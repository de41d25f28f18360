// Recognises "what song is this" in a dictation, in English and Arabic.
import { endsSentence } from '../../../../shared/text/phrases.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import type { PlayIntent } from '../playing/lines.ts';
import { ARABIC_OPENERS, OPENERS, withoutClosers } from './edges.ts';
import { normalise, withoutOpeners } from './folding.ts';
import { NOT_PLAY_WORD_AR, readPlayIntent } from './play-intent.ts';

interface SongTriggerMatch {
  /** The description after it. */
  hint: string;
  /** The words before it, as they were dictated. */
  before: string;
  /** Only when the sentence said so. */
  play?: PlayIntent;
}

const phrases = (list: string) => list.split('|').map((phrase) => phrase.trim());

/** Tried in this order. The Arabic ones are written folded. */
const TRIGGERS = [
  ...phrases(`song recognition mode | song recognition | start song recognition | activate song recognition
    | turn on song recognition | open song recognition | what song is this | what song is playing
    | what song is that | whats this song | what's this song | whats that song | what's that song
    | what is this song | what is that song | which song is this | which song is that | what track is this
    | whats this track | what's this track | what is playing | whats playing | what's playing | what song is it
    | recognise this song | recognize this song | recognise the song | recognize the song | recognise that song
    | recognize that song | identify this song | identify the song | identify that song | identify this track
    | name this song | name that song | name the song | find this song | find that song | shazam this song
    | shazam the song | shazam this | shazam that | shazam it | what is the name of this song
    | whats the name of this song | what's the name of this song`),
  ...phrases(`ايه اسم الاغنيه اللي شغاله دي | ايه اسم الاغنيه اللي شغاله | ايه الاغنيه اللي شغاله دي
    | ايه الاغنيه اللي شغاله | ايه اسم الاغنيه دي | ايه اسم الاغنيه ده | ايه الاغنيه دي | ايه الاغنيه ده
    | اعرفلي اسم الاغنيه دي | اعرف لي اسم الاغنيه دي | اعرف اسم الاغنيه دي | اعرفلي الاغنيه دي
    | اعرف لي الاغنيه دي | اعرف الاغنيه دي | تعرف الاغنيه دي | مين بيغني الاغنيه دي | ما اسم هذه الاغنيه
    | ما هذه الاغنيه | شازام الاغنيه دي | شازام`),
];

/** What follows a trigger is a description only after one of these. */
const HINT_OPENERS =
  /^(?:the one|the song|it'?s the|something like|sounds like|it sounds|it goes|that goes|with the|by|from|playing)(?![\p{L}\p{N}])/u;

const DIRECTIVE_TAIL = new RegExp(
  `\\s(?:(?:and|but|then|just|also|please)\\s+)*(?:${[
    "(?:don't|dont|do not|no need to) (?:play|put)(?: it| that| this)?(?: on)?(?: on spotify)?",
    'without playing(?: it| that| this)?',
    '(?:and )?(?:play|put on) (?:it|that|this)(?: on spotify)?',
    `و?(?:بس )?${NOT_PLAY_WORD_AR}`,
    'و?شغل(?:هالي|ها|يها|هولي)',
  ].join('|')})\\s*$`,
);

interface Sentence {
  text: string;
  play?: PlayIntent;
}

/** Takes an order to play the song, or not to, off the end. */
function readDirective(text: string): Sentence {
  const found = DIRECTIVE_TAIL.exec(` ${text}`);
  // Nothing but an order is no question about a song.
  if (!found || found.index === 0) return { text };
  return { text: ` ${text}`.slice(0, found.index).trim(), play: readPlayIntent(found[0]) };
}

const APOSTROPHE = "['’]";

/** The dictation up to a phrase at its end; empty when it does not end so. */
function beforeText(dictation: string, phrase: string): string {
  const spoken = splitWords(phrase).map((word) => word.replaceAll("'", `${APOSTROPHE}?`));
  const ending = new RegExp(
    `[\\s,]*(?<![A-Za-z0-9_])(?=[A-Za-z0-9_])${spoken.join(`[\\s,'’]+`)}(?<=[A-Za-z0-9_])(?![A-Za-z0-9_])[\\s.,?!]*$`,
    'i',
  );
  const found = ending.exec(dictation);
  return found ? dictation.slice(0, found.index) : '';
}

function matchPhrase(phrase: string, { text, play }: Sentence, dictation: string): SongTriggerMatch | null {
  const match = { hint: '', before: '', ...(play && { play }) };
  if (text === phrase) return match;
  if (text.startsWith(`${phrase} `)) {
    const hint = text.slice(phrase.length).trim();
    return HINT_OPENERS.test(hint) ? { ...match, hint } : null;
  }
  if (play || !text.endsWith(` ${phrase}`)) return null;
  const before = beforeText(dictation, phrase);
  return before && endsSentence(before) ? { ...match, before } : null;
}

export function matchSongTrigger(dictation: string): SongTriggerMatch | null {
  const said = dictation.trim();
  const opened = withoutOpeners(withoutOpeners(normalise(said), OPENERS), ARABIC_OPENERS);
  const sentence = readDirective(withoutClosers(opened).trim());
  if (!sentence.text) return null;
  for (const phrase of TRIGGERS) {
    const match = matchPhrase(phrase, sentence, said);
    if (match) return match;
  }
  return null;
}
