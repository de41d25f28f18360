// What a request says of the video: its topic and format, and whether it is to be spoken.
import { westernDigits } from '../../../../shared/language/arabic.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import type { NamedFormat } from '../../../../shared/video/formats.ts';
import { withoutOtherTimes } from '../../video/timing/other-times.ts';
import { FORMAT_WORDS, POINTS_BACK, VOICEOVER } from './words.ts';

const LONGEST_TOPIC = 160;

const RATIO = /(?<!\d)(?:9:16|16:9|1:1|4:5)(?!\d)/;

const CHAINED_STEP =
  /(?:\s*[,;])?\s+(?:and|then)(?:\s+then)?\s+(?:send|share|post|upload|e?mail|message|whatsapp|attach|publish|tweet)\b.*$/i;
const TOPIC_STARTS = [/\b(?:about|on|explaining|covering|regarding|of|for)\s+/i, /(?:عن|حول|بخصوص)\s+/];
const TOPIC_BEFORE =
  /\b(?:make|create|turn|convert|do)\s+(?:me\s+)?(?:an?\s+)?(\S.*?)\s+(?:into\s+an?\s+.*?)?(?:video|reel|clip|explainer)\b/i;

/** What may follow the topic, with all that comes after it. */
const AFTER_TOPIC = [
  /(?:[,.;]|\s+and)\s+(?:please\s+)?(?:make|keep)\s+it\b.*$/i,
  /[\s,.،]+و?(?:خل\u0651?ي|اجعل)ها?(?![ء-ي]).*$/,
  /[,.;]?\s+and\s+(?:then\s+)?(?:send|share|post|upload|email|whatsapp|message)\b.*$/i,
  /(?:^|\s+)(?:in|as)\s+(?:an?\s+)?(?:vertical|horizontal|square|portrait|landscape|9:16|16:9|4:5)\b.*$/i,
];
const LASTING = String.raw`(?:(?:${[
  String.raw`\d{1,3}[\s-]*(?:s|secs?|seconds?|mins?|minutes?)\b(?: long\b)?`,
  String.raw`(?:half an?|an?|one|two|three)[\s-](?:seconds?|minutes?)\b(?: long\b)?`,
  String.raw`\d{1,3}\s*(?:ثاني|ثوان|دقي|دقائق|دقايق)[ء-ي]*`,
  'دقيقتين',
].join('|')})\s*)`;
/** By itself it ends the topic: "5 minute crafts" are one. */
const LENGTH = new RegExp(
  String.raw`\s+(?:in|for|that is|that's|lasting|في|لمدة|مدته|مدتها)\s+${LASTING}|` +
    String.raw`\s*(?<![a-z\d.])${LASTING}{1,2}(?=[,.;،]|$)`,
  'i',
);
const ARABIC_LENGTH = /\s+(?:لمدة|مدته|مدتها)\s+(?:نصف?\s+)?دقيق.*$/;
const SOUND =
  /(?:^|\s+)(?:with|and)\s+(?:an?\s+)?(?:voice[\s-]*over|narration|narrator|voice|music|sound)\b.*$|\s*(?:مع\s+|ب)?تعليق\s+صوتي.*$/i;
const THANKS = /\b(?:please|for me|thanks|thank)\b|من فضلك|لو سمحت/gi;

/** Words that say how a video should be, and nothing of its topic. */
const ONLY_QUALITIES =
  /^(?:(?:short|quick|nice|cool|fun|funny|simple|little|small|new|good|great|vertical|horizontal|square|portrait|landscape)\s*)+$/i;

export function formatIn(text: string): NamedFormat | undefined {
  const worded = FORMAT_WORDS.find(([, words]) => words.test(text))?.[0];
  if (worded) return worded;
  const written = RATIO.exec(text)?.[0];
  return (['9:16', '16:9', '1:1', '4:5'] as const).find((ratio) => ratio === written);
}

export function voiceoverIn(text: string): boolean {
  return VOICEOVER.test(text);
}

/** The position at which the topic begins; past the end when no word introduces one. */
export function topicStart(text: string): number {
  for (const introduces of TOPIC_STARTS) {
    const match = introduces.exec(text);
    if (match) return match.index + match[0].length;
  }
  return text.length;
}

function withoutLength(topic: string): string {
  const length = LENGTH.exec(withoutOtherTimes(westernDigits(topic))) ?? ARABIC_LENGTH.exec(topic);
  return length ? topic.slice(0, length.index) : topic;
}

/** The empty text when there is none, or when it only points at what came last. */
export function topicOf(text: string): string {
  const request = collapseSpaces(text).replace(CHAINED_STEP, '').trim();
  let topic = request.slice(topicStart(request)) || (TOPIC_BEFORE.exec(request)?.[1] ?? '');
  for (const tail of AFTER_TOPIC) topic = topic.replace(tail, '');
  topic = withoutLength(collapseSpaces(topic.replace(SOUND, '').replace(THANKS, '')));
  topic = topic
    .replace(/[\s.,;!?،؟]+$/, '')
    .slice(0, LONGEST_TOPIC)
    .trim();
  return POINTS_BACK.test(topic) || ONLY_QUALITIES.test(topic) ? '' : topic;
}
