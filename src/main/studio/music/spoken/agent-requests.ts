// Recognises what is said to the agent about songs: to name the one that plays, or to put one on.
import { wholeText, wholeWords } from '../../../../shared/text/phrases.ts';
import { collapseSpaces, splitWords } from '../../../../shared/text/strings.ts';
import type { PlayIntent } from '../playing/lines.ts';
import { withoutClosers } from './edges.ts';
import { foldArabic, normalise, withoutOpeners } from './folding.ts';
import { readPlayIntent } from './play-intent.ts';
import { matchSongTrigger } from './song-trigger.ts';

interface AgentSongRequest {
  hint: string;
  play?: PlayIntent;
}

export interface PlayRequest {
  query: string;
  player: 'spotify' | 'youtube';
}

const AGENT_OPENERS =
  /^(?:hey|hi|ok|okay|so|um|uh|dorvane|please|just|quickly|can you|could you|would you|will you|i want you to|i need you to|help me|tell me|do you know|let'?s|go ahead and)[\s,]+/i;
const MAX_LOOSE_WORDS = 12;

const REFUSAL = /\b(?:don'?t|do not|never|stop) (?:recogni[sz]e|identify|shazam|listen)/;
const NOT_RECOGNITION = wholeWords(
  'write|compose|make|create|generate|similar|like this|like that|playlist|download|lyrics (?:for|to|of)',
  'add (?:it|this|that) to|send|share|email|message|remind|every day|every time|every morning',
  'about|means?|meaning',
);
const LOOSE_EN = wholeWords(
  '(?:recogni[sz]e|identify|shazam|name|find out|figure out|detect) (?:the|this|that|what|which)(?: \\S+){0,3} (?:song|track|tune|music)',
  "what(?:'?s| is)? (?:this|that) (?:song|track|tune|music)",
  'who sings (?:this|that|it)|shazam',
);
const LOOSE_AR =
  /(?:ايه|اي|ما|مين)\s+(?:ه[وي]\s+)?(?:اسم\s+)?(?:ال)?اغني|اعرف(?:\s*لي)?\s+(?:اسم\s+)?(?:ال)?اغني|شازام|مين\s+(?:اللي\s+)?(?:بيغني|مغني)(?:\s+(?:الاغنيه|د[يها]|هذ[هيا]))*$/;
const LOOSE_QUESTION = wholeWords(
  "(?:what|which)(?:'?s| is| was)? (?:the )?(?:name of (?:the )?)?(?:this |that )?(?:song|track|tune)",
);
const POINTING =
  /\b(?:this|that|it|playing|called|here|now|reel|video|clip|background|screen)\b|\b(?:song|track|tune)$/;
const ADVICE = wholeWords('should|could|would|recommend|suggest|good|best|favou?rite|for my|for a|for the');

/** "What's the song that goes hello from the other side": it need not play now. */
const SUNG_WORDS = /(?:\b(?:that|it|which) goes (?:(?:something )?like )?|\sب?[تي]قول )((?!with )\S+ .+)$/;
/** Only what plays aloud can be listened to. */
const NAMES_FILE = /\.(?:mp[34]|m4[av]|mov|mkv|webm|avi|wav|flac|ogg|opus|aac)\b/i;

function asksLoosely(text: string): boolean {
  if (LOOSE_EN.test(text) || LOOSE_AR.test(text)) return true;
  return LOOSE_QUESTION.test(text) && POINTING.test(text) && !ADVICE.test(text);
}

export function matchAgentSongRequest(said: string): AgentSongRequest | null {
  const sentence = said.trim();
  if (NAMES_FILE.test(sentence)) return null;
  const stripped = withoutOpeners(sentence.replace(/^[\s,.!?]+/, ''), AGENT_OPENERS);
  const intent = readPlayIntent(sentence);
  const trigger = matchSongTrigger(stripped) ?? matchSongTrigger(sentence);
  if (trigger && !trigger.before) {
    const play = trigger.play ?? intent;
    return { hint: trigger.hint, ...(play && { play }) };
  }
  const text = normalise(stripped);
  if (!text || splitWords(text).length > MAX_LOOSE_WORDS) return null;
  if (REFUSAL.test(text) || NOT_RECOGNITION.test(text) || !asksLoosely(text)) return null;
  return { hint: SUNG_WORDS.exec(text)?.[1] ?? '', ...(intent && { play: intent }) };
}

const MAX_PLAY_CHARS = 160;
const MAX_QUERY_CHARS = 60;
const MAX_QUERY_WORDS = 8;

const COMPOUND = new RegExp(
  `${wholeWords('and then|then|after that|and also|and send|and text|and message|and tell').source}|\\s(?:وبعدين|وبعد كده|وابعت|وقول)\\s`,
  'i',
);
const PLAY_VERB_EN =
  /^(?:(?:hey|ok|okay|so|um|uh|please|can you|could you|would you|will you|i want you to|i'd like you to|go ahead and|just)[\s,]+)*(?:play|put on|start playing|queue up)\s+(?:(?:me|us)\s+)?/i;
const PLAYER_EN = /\s+(?:on|in|from|using|with|via)\s+(?:the\s+)?(spotify|youtube)(?:\s*app)?$/i;
const PLAY_VERB_AR =
  /^(?:(?:يا \S+|لو سمحت|من فضلك|ممكن|بليز|طب|طيب|عايزك|عاوزك|عايزاك|اريدك|بدي ياك|حابب)\s+)*ت?(?:شغل|سمع)(?:يلي|ولي|يها|لي|ها|ي)?(?:\s*لي)?\s+/;
const PLAYER_AR =
  /\s+(?:على|علي|ع|في|من)\s+(?:ال)?(spotify|youtube|سبوتيفاي|سبوتفاي|سبوتي فاي|يوتيوب|اليوتيوب)$/i;
const YOUTUBE = /youtube|يوتيوب/i;

const ARABIC_GENERIC = ['موسيقى', 'مزيكا', 'اغاني', 'اغنيه', 'حاجه', 'اي حاجه'].map(foldArabic);
/** No song in particular. */
const GENERIC = wholeText(
  `(?:(?:some|any|a|the|my|me|our) )*(?:${[
    'music|songs?|something|anything|tracks?|playlists?|favou?rites?(?: (?:music|songs?|playlist))?',
    '(?:next|previous|last) (?:song|track|one)|liked songs|it|this|that|stuff|musica',
    ...ARABIC_GENERIC,
  ].join('|')})`,
);

/** "My workout playlist", "this video": no search finds it. As the title of a song it begins with a capital. */
const THEIR_OWN = /^(?:my|our|this|that|these|those) |(?<!\S)(?:بتاع\S*|ده|دي|هذا|هذه|المفضله)(?!\S)/;

const TRAILING_MARKS = /[\s.!?,،]+$/;

/** What lies between a verb at the start and a player at the end. */
function between(
  text: string,
  verb: RegExp,
  players: readonly RegExp[],
): { query: string; player: string } | null {
  const [opening] = verb.exec(text) ?? [];
  if (opening === undefined) return null;
  const rest = text.slice(opening.length);
  for (const pattern of players) {
    const found = pattern.exec(rest);
    if (found) return { query: rest.slice(0, found.index), player: found[1] ?? '' };
  }
  return null;
}

export function matchPlayRequest(said: string): PlayRequest | null {
  const text = collapseSpaces(
    foldArabic(said.trim())
      .replace(/[\u200E\u200F]/g, '')
      .replace(TRAILING_MARKS, ''),
  );
  if (!text || text.length > MAX_PLAY_CHARS || COMPOUND.test(text)) return null;
  if (readPlayIntent(text) === 'dont-play') return null;
  const request = withoutClosers(text).replace(TRAILING_MARKS, '');
  const found =
    between(request, PLAY_VERB_EN, [PLAYER_EN, PLAYER_AR]) ??
    between(request, PLAY_VERB_AR, [PLAYER_AR, PLAYER_EN]);
  if (!found) return null;
  const query = found.query
    .replace(/^(?:some|a few|a bit of)\s+/i, '')
    .replace(/["'“”]/g, '')
    .trim();
  if (!query || query.length > MAX_QUERY_CHARS || splitWords(query).length > MAX_QUERY_WORDS) return null;
  return GENERIC.test(query) || THEIR_OWN.test(query)
    ? null
    : { query, player: YOUTUBE.test(found.player) ? 'youtube' : 'spotify' };
}
