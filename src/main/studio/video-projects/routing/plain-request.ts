// Whether a text, read from its first word to its last, asks to make a new video. Everything that this cannot be sure
// of is left to the model, so it knows few forms, and takes Arabic words whole.
import { timesInDigits } from '../../../../shared/language/arabic-numbers.ts';
import { either } from '../../../../shared/text/phrases.ts';
import { topicOf } from './details.ts';

const OPENING = `(?:${either(
  'hey|ok|okay|please|just|now|dorvane|can you|could you|would you|will you',
  "i want you to|i need you to|i'?d like you to",
)}[ ,]+)*`;
const LENGTH = String.raw`(?:\d{1,3}|one|two|three|half(?: an?)?)[\s-]*(?:s|secs?|seconds?|mins?|minutes?)(?:\s+long)?`;
const QUALITY = either(
  'short|quick|little|small|brief|long|nice|cool|fun|funny|simple|good|great|beautiful|professional|viral',
  'animated|explainer|educational|promo|promotional|marketing|narrated|vertical|horizontal|square|portrait',
  `landscape|widescreen|youtube|tiktok|instagram|linkedin|9:16|16:9|1:1|4:5|${LENGTH}`,
);
const NEW = String.raw`(?:(?:an?|another|one|some|new)\s+)*(?:${QUALITY}[\s,]+)*`;
const VIDEO = either('videos?|reels?|explainer|motion(?: )?graphics?');
const MANNER = String.raw`(?:\s*,?\s+${either(
  `(?:in|as)(?: an?)? ${QUALITY}(?: format)?`,
  'with(?: an?)? (?:voice[\\s-]*over|voice|narration|narrator|music)',
  `(?:(?:of|for|in) )?${LENGTH}`,
)})*`;

const MAKE = `${either('make|create|build|produce|generate|render|put together|do')}(?: me| us)?`;

const ENGLISH = new RegExp(
  `^${OPENING}${either(
    // "Make a 30 second video about volcanoes"
    `${MAKE} ${NEW}` +
      `(?:${VIDEO}${MANNER}(?:$|,?\\s+${either('about|on|explaining|covering|regarding|of|for')} .+)` +
      `|${either('clip|shorts?|tiktok|animation')}${MANNER}\\s+${either('about|explaining')} .+)`,
    // "Turn that into a video", "make it a reel"
    `${either('make|turn|convert')} \\S.*? into ${NEW}${VIDEO}${MANNER}$`,
    `make ${either('it|this|that')} an? ${NEW}${VIDEO}${MANNER}$`,
  )}`,
  'i',
);

const SOMEWHERE = new RegExp(
  `\\b${either(`${MAKE}|into`)}\\s+${NEW}${VIDEO}\\b(?!\\s+${either('games?|calls?|cards?|players?|editors?|ideas?')}\\b)|فيديو\\s+(?:عن|حول)`,
  'i',
);

const ARABIC_VIDEO = '(?:فيديو|فديو|ريل|مقطع فيديو)';
const ARABIC_LENGTH = String.raw`(?:مدته |لمدة )?[\d٠-٩]{1,3} (?:ثانية|ثواني|ثوان|دقيقة|دقائق)`;
const ARABIC_QUALITY = `(?:${[
  'قصير|طويل|سريع|بسيط|جديد|توضيحي|تعليمي|عمودي|طولي|أفقي|افقي|عرضي|مربع|بصوت|مع تعليق صوتي|بتعليق صوتي',
  ARABIC_LENGTH,
].join('|')})`;
const ARABIC = new RegExp(
  `^(?:(?:من فضلك|لو سمحت|ممكن)،? )?(?:${[
    `[وف]?(?:اعمل|إعمل|اعملي|اعمللي|اعملنا|اصنع|إصنع|اصنعلي|[أا]نشئي?|سوي|سوّي|سويلي|جهز|جهّز|جهزلي)(?: لي| لنا)? ${ARABIC_VIDEO}` +
      `(?: ${ARABIC_QUALITY})*(?:$| (?:عن|حول|بخصوص) .+)`,
    `[وف]?(?:حول|حوّل|اعمل) (?:هذا|هذه|ده|دا|دي) (?:(?:الى|إلى) |ل)?${ARABIC_VIDEO}$`,
    `[وف]?(?:حوله|حولها|اعمله|اعملها) (?:(?:الى|إلى) |ل)?${ARABIC_VIDEO}$`,
  ].join('|')})`,
);

/** Things that only the model can look into: the user's own, what is on the screen, and where the video is to go. */
const NOT_TO_LOOK_UP = new RegExp(
  [
    `^${either('(?:my|me|our|us|his|her|their|your|you)\\b|(?:instagram|tiktok|youtube|facebook|whatsapp|linkedin)$')}`,
    `\\b${either(
      'screen|desktop|meeting|call|inbox|e-?mails?|files?|folders?|tabs?|page|website|photos?|pictures?|images?',
      'recordings?|conversation|chat|notes?|calendar|today|yesterday|my',
    )}\\b`,
    '(?:^|\\s)(?:شركتي|حياتي|عيلتي|عائلتي|اجتماع|الاجتماع|الشاشة|صوري|ملفاتي)(?:\\s|$)',
  ].join('|'),
  'i',
);

/** All that may follow the topic. "Food and music in Cairo" is more than food. */
const AFTER_TOPIC = new RegExp(
  `^(?:(?: into .+| ${VIDEO})?${MANNER}(?: please)?|(?: ${ARABIC_QUALITY})*(?: من فضلك| لو سمحت)?)$`,
  'i',
);

/** Behind a topic may stand who is to read it, the music, or something else to do. The model tells that from "salt and pepper". */
const SAYS_MORE = /[,;:.!?،؛؟]\s|\s(?:(?:and|then|after that|it|ثم)(?!\S)|و)/i;

export function isPlainlyNewVideo(text: string): boolean {
  const request = timesInDigits(text.replace(/[\s.!،,]+$/, '').replace(/\s+/g, ' '));
  if (!ENGLISH.test(request) && !ARABIC.test(request)) return false;
  const topic = topicOf(request);
  const at = request.lastIndexOf(topic);
  const isWhole = at >= 0 && AFTER_TOPIC.test(request.slice(at + topic.length));
  return topic !== 'explainer' && isWhole && !NOT_TO_LOOK_UP.test(topic) && !SAYS_MORE.test(topic);
}

/** Whether a request, whatever else it wants, asked for a new video. */
export function asksForVideo(text: string): boolean {
  return SOMEWHERE.test(text) || isPlainlyNewVideo(text);
}
