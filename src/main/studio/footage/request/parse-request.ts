// Turns a request in English or Egyptian Arabic into a plan, by keywords and without a model. Each rule looks for its
// own phrases, so one sentence for each change is understood best.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { westernDigits } from '../../../../shared/language/arabic.ts';
import { NUMBERS_BELOW_HUNDRED } from '../../../../shared/language/english-numbers.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { anyPhrase } from '../../../../shared/text/word-sets.ts';
import type { CaptionStyle } from '../../../../shared/video/captions/preferences.ts';
import type { NamedFormat } from '../../../../shared/video/formats.ts';
import { type EditPlan, isEmptyPlan } from './edit-plan.ts';
import { type Introduction, introductionIn } from './introduction.ts';
import type { Recording } from './moments.ts';
import { anyOf, near, says, whole, without, type Words } from './phrases.ts';
import { withPlainQuotes } from './quotes.ts';
import { phrasesIn } from './said-words.ts';
import { soundIn } from './sound.ts';
import { LOWER_THIRD, stretchesIn, withoutMuting } from './stretch.ts';
import { turnIn } from './turn.ts';

const NOT = "don['’]?t|do not|never";
/** "Don't cut the silences, only the ums", "leave the pauses in": what is named there stays as it is. */
export const REFUSED = new RegExp(
  [
    String.raw`\b(?:${NOT}|without (?=\w+ing\b)|(?:leave|keep) (?=[^,.;]*\b(?:in|alone|as (?:it is|they are))\b))` +
      String.raw`[^,.;]*?(?=[,.;]|$| (?:but|just|only|and)\b)`,
    String.raw`(?:متشيلش|ما تشيلش|متقصش|ما تقصش|متحطش|ما تحطش|متضيفش|لا تقص|لا تحذف|لا تضيف|من غير ما|سيب) [^،,.؛]*?(?=[،,.؛]|$| (?:بس|و))`,
  ].join('|'),
  'g',
);

const CAPTION = 'captions?|subtitles?';
const CAPTIONS_OFF = [
  says(`(?:${CAPTION}) (?:off|away|out)`),
  without(`no|remove|without|turn off|take off|drop|(?:${NOT})(?: (?:add|put))?`, 20, CAPTION),
  /(?:بدون|من غير|بلاش|شيل|احذف|امسح|متحطش|ما تحطش|متضيفش|لا تضع|لا تضيف|مش عايزة?) (?:أي |اي )?(?:ال)?(?:ترجم|كابشن)/,
];
const CAPTIONS_ON = says('captions?|captioned|subtitles?|subtitled|subs', 'ترجم|كابشن|نص على الشاشة');
const CAPTION_STYLES: readonly (readonly [CaptionStyle, RegExp])[] = [
  ['karaoke', /karaoke|word by word|highlight|كاريوكي/],
  ['glossy', /glossy|pill|لامع/],
  ['stroke', /outline|stroke|bold white|tiktok style/],
  ['plate', /plate|box|background/],
];
const CAPTION_ANYWHERE = /caption|subtitle/;

const SILENCES = says('silences?|silent|pauses?|dead air|gaps?|jump ?cuts?', 'الصمت|السكوت|السكتات|الوقفات');
const FILLERS = says(
  'u[mh]s?|umms?|uhms?|ahs?|erms?|fillers?|filler words|stutters?',
  'الحشو|امم|اه اه|يعني',
);
const FILLER_ACTION = says(
  'cut|remove|drop|delete|without|clean|no|(?:take|edit|trim)(?: [^.]*)? out|take out|get rid of|lose',
  'شيل|احذف|امسح|قص|اقطع|بدون|من غير',
);
const UNDO = [near('put|bring', 20, 'back'), says('undo', 'رجع')];

const FORMATS: readonly (readonly [NamedFormat, RegExp])[] = [
  [
    '9:16',
    says('vertical|portrait|9[:x/]16|reels?|tiktok|shorts?(?! from)|stories', 'عمودي|طولي|ريلز|تيك ?توك'),
  ],
  ['1:1', says('square|1[:x/]1', 'مربع')],
  ['4:5', says('4[:x/]5|feed post|instagram post')],
  ['16:9', says('horizontal|landscape|widescreen|16[:x/]9|youtube', 'أفقي|افقي|عرضي')],
];
const FIT = says("fit|whole frame|whole picture|letterbox|bars|don['’]?t crop|no crop");
const FOCUS = 'focus|keep|subject|me|him|her';

const COUNTS: Readonly<Record<string, number>> = {
  one: 1,
  two: 2,
  three: 3,
  four: 4,
  five: 5,
  six: 6,
  seven: 7,
  eight: 8,
  nine: 9,
  ten: 10,
  'a couple of': 2,
  'a few': 3,
  ثلاث: 3,
  تلات: 3,
  خمس: 5,
};
const COUNT = String.raw`(?<![\w:.])(\d+|${Object.keys(COUNTS).join('|')})\s+`;
const ENGLISH_CLIPS = `(?:(?:short|vertical|best)\\s+)?${whole('short clips|shorts|clips|reels|highlights|tiktoks')}`;
/** "For reels" says where the whole video goes. */
const CLIPS = new RegExp(
  `(?<!\\bfor (?:\\w+ )?)(?:${COUNT})?(?:${ENGLISH_CLIPS}|شورتس|مقاطع قصيرة|كليبات|(?<!لل)ريلز)`,
);
const MAKING = says('make|cut|create|give|pull|turn|get|slice|chop', 'اعمل|قص|طلع');
const CLIP_SECONDS = /\b(\d+)\s*(?:s|secs?|seconds?)\b/;

const CHAPTERS = [near('split|chop|cut', 30, 'chapters?|sections?|parts?'), /قسم/];
/** "Cut the part where he coughs" takes one out, and splits nothing. */
const ONE_PART = /\bcut (?:out )?(?:the|this|that) (?:\w+ )?(?:part|section)\b/g;
const NAME_PLACE = /\b(?:name|title|lower[- ]?third)\b[^.,;]{0,30}\b(?:at|on|in|to) the (top|bottom)\b/;
const FIGURES = 'stats?|numbers?|figures?';
const STATS = [
  near(`${FIGURES}|statistics|data`, 40, 'on screen|show|pop|appear|when'),
  near('show|put|pop', 30, FIGURES),
  /الأرقام على الشاشة/,
];
const GRAPHICS = says('motion graphics|graphics|overlays?|animations?|titles?');
const PROGRESS = says('progress bar', 'شريط التقدم');
const END_CARD = new RegExp(
  String.raw`\b(?:end card|outro|call to action|cta)\b(?:[^"]{0,30}"([^"]{2,80})")?`,
  'i',
);

const DESCRIBE = says(
  "describe|what['’]?s in|what is in|what happens|summari[sz]e|what does (?:he|she|it|they) (?:say|talk)",
  'وصف|[اإ]يه اللي في|ماذا في|لخص',
);

/** The smallest one that is named: "It has 80 MB, make it smaller than 16 MB". */
const FILE_SIZE =
  /(?:\bfits? (?:in |into )?)?(?<![\d.])(\d+(?:\.\d+)?) ?(?:mb\b|megabytes?\b|megs?\b|مي[جغ]ا)/g;

const ARABIC_MARKS = /[\u064B-\u0652\u0640]/g;

function captionsIn({ text }: Words): EditPlan {
  if (anyOf(CAPTIONS_OFF, text)) return { captions: { on: false } };
  if (!CAPTIONS_ON.test(text)) return {};
  const style = CAPTION_STYLES.find(([, pattern]) => pattern.test(text))?.[0];
  const isNamed = CAPTION_ANYWHERE.test(text);
  const isOnTop = isNamed && text.includes('top');
  const isCentred = isNamed && /middle|cent(?:er|re)/.test(text);
  const position = isOnTop ? 'top' : isCentred ? 'center' : undefined;
  return { captions: { on: true, ...(style && { style }), ...(position && { position }) } };
}

function foundCutsIn({ text }: Words): EditPlan {
  const silences = SILENCES.test(text);
  const fillers = FILLERS.test(text);
  if (anyOf(UNDO, text)) return { undo: silences ? 'silences' : fillers ? 'fillers' : 'all' };
  return { ...(silences && { silences }), ...(fillers && FILLER_ACTION.test(text) && { fillers }) };
}

function frameIn({ text }: Words): EditPlan {
  const format = FORMATS.find(([, pattern]) => pattern.test(text))?.[0];
  const focus = near(FOCUS, 20, 'left').test(text) ? 0.25 : near(FOCUS, 20, 'right').test(text) ? 0.75 : 0;
  return { ...(format && { format }), ...(FIT.test(text) && { fit: true }), ...(focus && { focus }) };
}

function clipsIn({ text }: Words): EditPlan {
  const clips = CLIPS.exec(westernDigits(text));
  if (clips && MAKING.test(text)) {
    const [, said = 'three'] = clips;
    const count = clamp(COUNTS[said] ?? Number(said), 1, 10);
    const seconds = clamp(Number(CLIP_SECONDS.exec(text)?.[1] ?? 60), 10, 180);
    return { shorts: { count, seconds } };
  }
  return anyOf(CHAPTERS, text.replace(ONE_PART, ' ')) ? { chapters: true } : {};
}

function sizeIn(text: string): { maxMb?: number; rest: string } {
  const named = [...westernDigits(text).matchAll(FILE_SIZE)].map(([, size]) => Number(size)).filter(Boolean);
  const rest = named.length > 0 ? westernDigits(text).replace(FILE_SIZE, ' ') : text;
  return named.length > 0 ? { maxMb: Math.min(...named), rest } : { rest };
}

function graphicsIn({ text, request }: Words): EditPlan {
  const lowerThird = LOWER_THIRD.test(text);
  const place = NAME_PLACE.exec(text)?.[1];
  const stats = anyOf(STATS, text);
  const endCard = END_CARD.exec(request);
  return {
    ...(lowerThird && { lowerThird }),
    ...(lowerThird && (place === 'top' || place === 'bottom') && { namePlace: place }),
    ...(stats && { stats }),
    ...(!lowerThird && !stats && GRAPHICS.test(text) && { graphics: true }),
    ...(PROGRESS.test(text) && { progress: true }),
    ...(endCard && { endCard: endCard[1] ?? '' }),
  };
}

const LENGTH_IN_WORDS = new RegExp(
  String.raw`\b(${anyPhrase(NUMBERS_BELOW_HUNDRED.keys(), '[ -]')}|\d+)[ -](?=(?:secs?|seconds?|mins?|minutes?)\b)`,
  'g',
);

/** "Twenty seconds" and "20-second" as "20 seconds" is written, which every rule knows. */
function withPlainLengths(text: string): string {
  return text.replace(
    LENGTH_IN_WORDS,
    (_, amount: string) => `${NUMBERS_BELOW_HUNDRED.get(amount.replace('-', ' ')) ?? amount} `,
  );
}

/** Without a recording, "the last 5 seconds" says nothing. */
const UNKNOWN: Recording = { durationMs: 0, words: [] };

function planFor(given: string, media: readonly string[], recording: Recording): EditPlan {
  const { cut, muted, rest: request } = phrasesIn(withPlainQuotes(given));
  const plain = withPlainLengths(collapseSpaces(request.toLowerCase().replace(ARABIC_MARKS, '')));
  const { turn, rest: unturned } = turnIn(` ${plain} `);
  const { maxMb, rest: unsized } = sizeIn(unturned);
  const { stretches: named, rest: unplaced } = stretchesIn({ text: unsized, request, media, recording });
  const { name: [shown] = [], ...stretches } = named;
  const words: Words = { text: withoutMuting(unsized), request, media, recording };
  const wanted: Words = { ...words, text: words.text.replace(REFUSED, ' ') };
  const found: Words = { ...words, text: withoutMuting(unplaced).replace(REFUSED, ' ') };
  const plan: EditPlan = {
    ...captionsIn(words),
    ...foundCutsIn(found),
    ...(cut.length > 0 && { words: cut }),
    ...stretches,
    ...(muted.length > 0 && { mute: [...(stretches.mute ?? []), ...muted.map((said) => ({ said }))] }),
    ...(turn && { turn }),
    ...frameIn(words),
    ...clipsIn(wanted),
    ...graphicsIn(wanted),
    ...(shown && LOWER_THIRD.test(wanted.text) && { nameTime: { atMs: shown.fromMs, untilMs: shown.toMs } }),
    ...soundIn(words),
    ...(maxMb && { maxMb }),
  };
  if (plan.shorts) plan.format ??= '9:16';
  return isEmptyPlan(plan) && DESCRIBE.test(words.text) ? { describe: true } : plan;
}

/** Whose name the request gives. One that is to be cut or muted is given to nobody. */
export function introduced(request: string): Introduction | null {
  const introduction = introductionIn(request, (word) => !isEmptyPlan(planFor(word, [], UNKNOWN)));
  const { cut, muted } = phrasesIn(withPlainQuotes(request));
  return introduction && [...cut, ...muted].includes(introduction.who.name) ? null : introduction;
}

/** `media` are files that came with the request. Who introduces themselves wants to be named. */
export function parseRequest(
  given: string,
  media: readonly string[] = [],
  recording: Recording = UNKNOWN,
): EditPlan {
  const introduction = introduced(given);
  const plan = planFor(introduction?.rest ?? given, media, recording);
  return introduction?.isOneself ? { ...plan, lowerThird: true } : plan;
}
