// Requests so plain that a model call would only slow them down, each turned into one or two steps. Anything that
// looks like a question, a condition, a plan for later or a negation is left to the model.
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { said, type Said } from '../../../../shared/language/said.ts';
import { either, wholeText, wholeWords } from '../../../../shared/text/phrases.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { isWebLink } from '../../../../shared/text/web-link.ts';
import { timesIn } from '../../../../shared/times/grammar/said-time.ts';
import { capabilityOn } from '../../../core/machine/capabilities.ts';
import { tidyRequest } from './fillers.ts';
import { triageSlots } from './slots.ts';

const MAX_REQUEST_CHARS = 120;
const MIN_NAME_CHARS = 2;
const MAX_NAME_WORDS = 4;

export interface LocalResolution {
  steps: [ToolCall] | [ToolCall, ToolCall];
  /** Shown and spoken when the steps start. */
  say?: Said;
  /** The run's answer when every step succeeded. */
  done: Said;
  rule: string;
}

type LocalPlan = Omit<LocalResolution, 'rule'>;

interface Rule {
  name: string;
  pattern: RegExp;
  /** Is given what the pattern captured. */
  build: (subject: string) => LocalPlan | null;
}

const NOT_AN_INSTRUCTION = wholeWords(
  "don'?t|do not|never|stop me|stopping me|instead of|rather than",
  'why|what|which|who|when|where|how|whether|if|unless|(?:should|shall|could|can) i',
  "i'?ll|i will|going to|gonna|maybe|perhaps|might|would have|used to",
  'did you|does it|is it|are you|tell me|explain|find out|check|search|look up|google',
);
/** Also "the report in Word", "mail from Sara" and "my photos folder". */
const MORE_THAN_A_NAME = wholeWords(
  'and|then|also|plus|or|but|with|without|after|before|while|so|because|to|in|on|from|for|about|called|named',
  '(?<=\\S )(?:folder|files?|documents?|pages?|tabs?|windows?)$',
);
/** "Close it", "close the window": an app whose name begins like that is not meant. */
const POINTS_AT_SOMETHING = wholeText(
  'it|them|one|everything|(?:this|that|these|those)(?: .+)?',
  'window|tab|page|file|folder|document|app|program',
);

/** "Close Chrome at six" is not for now. */
const saysWhen = (text: string) => timesIn(text).some(({ doubt }) => doubt === 'none');

const WHAT_PLAYS = '(?: (?:the )?(?:music|song|track|audio|video|playback|it|this|that))?';
const THE_SOUND = '(?: it| the (?:sound|audio|volume|music))?';
const NAME = String.raw`([a-z0-9\s.+&'-]{2,40}?)`;
const WEB_ADDRESS = String.raw`((?:https?://)?[a-z0-9][a-z0-9-]*(?:\.[a-z0-9-]+)+(?:/\S*)?)`;

const LIKED = 'favou?rite|liked|saved';
const MUSIC_SERVICE = either('spotify|apple music|youtube music|youtube|anghami|deezer|soundcloud');
const FAVOURITES = wholeText(
  `(?:play|put on|start|turn on|open)(?: me)? ` +
    either(`(?:some of )?my(?: (?:${LIKED}|best))?`, `(?:(?:some|the) )?(?:${LIKED})`) +
    ` (?:music|songs?|tracks?|playlists?)(?: (?:on|in|from) ${MUSIC_SERVICE})?`,
  `${either('شغل|شغّل|شغلي|شغللي')}(?: لي)? ` +
    `${either('الأغاني|الاغاني|اغاني|أغاني|المزيكا|الموسيقى|مزيكا')} ` +
    either('المفضلة|اللي بحبها|بتاعتي|الي بحبها'),
);

const mediaStep = (action: string): ToolCall => ({ tool: 'media.control', args: { action } });
const openStep = (target: string): ToolCall => ({ tool: 'app.open', args: { target } });

function mediaRule(name: string, action: string, done: Said, ...phrases: string[]): Rule {
  return { name, pattern: wholeText(...phrases), build: () => ({ steps: [mediaStep(action)], done }) };
}

/** Where nothing can tell what plays, the second step would make a failure of a page that opened. */
function favouritesSteps(): LocalPlan['steps'] {
  const playThem: ToolCall = { tool: 'music.favorites', args: {} };
  return capabilityOn('media-session') ? [playThem, { tool: 'media.status', args: {} }] : [playThem];
}

/** Builds a plan only when what was said can be the name of one app. */
function withAppName(build: (name: string) => LocalPlan): Rule['build'] {
  return (spoken) => {
    const name = spoken
      .replace(/^(?:the|my|a) /i, '')
      .replace(/ (?:app|application|program|please)$/i, '')
      .trim();
    const isName =
      name.length >= MIN_NAME_CHARS &&
      !MORE_THAN_A_NAME.test(name) &&
      !POINTS_AT_SOMETHING.test(name) &&
      !saysWhen(name) &&
      splitWords(name).length <= MAX_NAME_WORDS;
    return isName ? build(name) : null;
  };
}

function videoPlan(text: string): LocalPlan | null {
  const request = triageSlots.wholeRequest.current?.(text);
  if (!request) return null;
  const { from, topic, format, seconds } = request;
  const args = {
    ...(from === 'last' ? { source: 'last' } : { topic }),
    ...(format && { format }),
    ...(seconds && { seconds }),
    wait: false,
  };
  return {
    steps: [{ tool: 'video.make', args }],
    say: said('Making your video'),
    done: said("Your video is planned. It saves in the background and plays by itself when it's ready."),
  };
}

/** The first rule whose pattern matches decides, even when it then builds no plan. */
const RULES: readonly Rule[] = [
  mediaRule('media.pause', 'pause', said('Paused.'), `(?:pause|stop)${WHAT_PLAYS}`),
  mediaRule(
    'media.play',
    'play',
    said('Playing.'),
    `(?:play|resume|unpause|continue|keep playing)${WHAT_PLAYS}`,
  ),
  {
    name: 'music.favorites',
    pattern: FAVOURITES,
    build: () => ({
      steps: favouritesSteps(),
      say: said('Putting your music on'),
      done: said('Opened your liked songs.'),
    }),
  },
  mediaRule('media.next', 'next', said('Skipped.'), '(?:next|skip)(?: (?:the )?(?:song|track|one))?'),
  mediaRule(
    'media.previous',
    'previous',
    said('Back to the start of that track.'),
    '(?:previous|back|go back)(?: (?:the |a )?(?:song|track|one))?',
    'start(?: it| this)? (?:over|again|from the (?:start|beginning))',
    'restart(?: it| this| the song| the track)?',
  ),
  mediaRule(
    'media.volumeup',
    'volumeup',
    said('Turned it up.'),
    'volume up|turn(?: it| the volume)? up|louder|turn up the volume',
  ),
  mediaRule(
    'media.volumedown',
    'volumedown',
    said('Turned it down.'),
    'volume down|turn(?: it| the volume)? down|quieter|lower|turn down the volume',
  ),
  mediaRule('media.mute', 'mute', said('Muted.'), `mute${THE_SOUND}`),
  mediaRule('media.unmute', 'unmute', said('Unmuted.'), `unmute${THE_SOUND}`),
  {
    name: 'app.open+media.play',
    pattern: wholeText(
      `(?:open|start|launch) ${NAME} and (?:play|start)(?: (?:something|some music|music|anything|a song))?`,
    ),
    build: withAppName((name) => ({
      steps: [openStep(name), mediaStep('play')],
      say: said('Opening {name}', { name }),
      done: said('Opened {name} and started playing.', { name }),
    })),
  },
  {
    name: 'app.open',
    pattern: wholeText(`(?:open|start|launch|run) ${NAME}`),
    build: withAppName((name) => ({
      steps: [openStep(name)],
      say: said('Opening {name}', { name }),
      done: said('Opened {name}.', { name }),
    })),
  },
  {
    name: 'app.close',
    pattern: wholeText(`(?:close|quit|exit) ${NAME}`),
    build: withAppName((name) => ({
      steps: [{ tool: 'app.close', args: { name } }],
      done: said('Closed {name}.', { name }),
    })),
  },
  {
    name: 'url.open',
    pattern: wholeText(`(?:open|go to|navigate to|take me to|visit|browse to) ${WEB_ADDRESS}`),
    build: (address) => ({
      steps: [{ tool: 'url.open', args: { url: isWebLink(address) ? address : `https://${address}` } }],
      say: said('Opening it'),
      done: said('Opened {name}.', { name: address }),
    }),
  },
  { name: 'video.make', pattern: /^(.+)$/, build: videoPlan },
];

export function resolveLocally(text: string): LocalResolution | null {
  if (text.length > MAX_REQUEST_CHARS) return null;
  const instruction = tidyRequest(text)
    .replace(/[.!,;:]+$/, '')
    .trim();
  if (NOT_AN_INSTRUCTION.test(instruction)) return null;
  for (const { name, pattern, build } of RULES) {
    const match = pattern.exec(instruction);
    if (!match) continue;
    const plan = build(match[1] ?? '');
    return plan && { ...plan, rule: name };
  }
  return null;
}
