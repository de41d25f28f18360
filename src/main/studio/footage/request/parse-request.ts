// Turns a request in English or Egyptian Arabic into a plan, by keywords and without a model. Each rule looks for its own
// phrases. What none of them has read is told, because then the request asks for more than its plan.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { westernDigits } from '../../../../shared/language/arabic.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import type { CaptionStyle } from '../../../../shared/video/captions/preferences.ts';
import type { NamedFormat } from '../../../../shared/video/formats.ts';
import { type EditPlan, isEmptyPlan, type Stretch } from './edit-plan.ts';
import { type Introduction, introductionIn } from './introduction.ts';
import { QUOTE, quotesIn, withPlainQuotes } from './quotes.ts';
import { near, RequestText, says } from './request-text.ts';
import { parseTime } from './times.ts';

const REMOVING = says(
  'cut|remove|delete|drop|without|no|clean|lose|take out',
  'شيل|احذف|امسح|قص|اقطع|بدون|من غير',
);

const NEXT_WISH = String.raw`\b(?:add|put|show|make|with|(?:caption|subtitle) (?:it|this|that|my|the))\b|ضيف|حط|اعمل`;

/** "Remove the ums and caption it" wants captions. */
const CAPTION = '(?:captions?|subtitles?)(?! (?:it|this|that|my|the)\\b)';
const CAPTIONS_OFF = [
  near('no|remove|without|turn off|take off|drop', 20, CAPTION),
  says('', '(?:بدون|من غير|شيل) (?:ال)?(?:ترجمة|كابشن)'),
];
const CAPTIONS_ON = says('captions?|captioned|subtitles?|subtitled|subs', 'ترجم|كابشن|نص على الشاشة');
const CAPTION_STYLES: readonly (readonly [CaptionStyle, RegExp])[] = [
  ['karaoke', says('karaoke(?: style)?|word by word|highlight(?:ed)?', 'كاريوكي')],
  ['glossy', says('glossy|pill', 'لامع')],
  ['stroke', says('outlined?|stroke|bold white|tiktok style')],
  ['plate', says('plate|box|boxed|background')],
];
const TOP = says('(?:on|at the) top|top');
const CENTRE = says('middle|center|centre');

const SILENCES = says('silences?|silent|pauses?|dead air|gaps?|jump ?cuts?', 'الصمت|السكوت|السكتات|الوقفات');
const FILLERS = says(
  'u[mh]s?|umms?|uhms?|ahs?|erms?|filler words|fillers?|stutters?',
  'الحشو|امم|اه اه|يعني',
);
const UNDO = [near('put|bring', 20, 'back'), says('undo', 'رجع')];

/** "A short" may be one that is to be cut out, so these words are only read where shorts are made. */
const SHORTS = says('shorts?(?! from)');
const FORMATS: readonly (readonly [NamedFormat, RegExp])[] = [
  [
    '9:16',
    says('vertical|portrait|9[:x/]16|(?:instagram )?reels?|tiktok|stories', 'عمودي|طولي|ريلز|تيك ?توك'),
  ],
  ['1:1', says('square|1[:x/]1', 'مربع')],
  ['4:5', says('4[:x/]5|feed post|instagram post')],
  ['16:9', says('horizontal|landscape|widescreen|16[:x/]9|youtube', 'أفقي|افقي|عرضي')],
];
const FIT = says("fit|whole frame|whole picture|letterbox|bars|don['’]?t crop|no crop");
const FOCUS = 'focus|keep|subject|me|him|her';

const COUNTS: Readonly<Record<string, number>> = {
  ...Object.fromEntries(
    'one two three four five six seven eight nine ten'.split(' ').map((n, at) => [n, at + 1]),
  ),
  'a couple of': 2,
  'a few': 3,
  ثلاث: 3,
  تلات: 3,
  خمس: 5,
};
/** "For reels" says where the whole video goes. */
const CLIPS = new RegExp(
  String.raw`(?<!\bfor (?:\w+ )?)(?:(?<![\w:.])(?<count>\d+|${Object.keys(COUNTS).join('|')})\s+)?` +
    String.raw`(?:(?:(?:short|vertical|best)\s+)?\b(?:short clips|shorts|clips|reels|highlights|tiktoks)\b|شورتس|مقاطع قصيرة|كليبات|(?<!لل)ريلز)`,
);
const MAKING = says('make|cut|create|give|pull|turn|get|slice|chop', 'اعملي?|قص|طلع');
const CLIP_SECONDS = /\b(?<seconds>\d+)\s*(?:s|secs?|seconds?)\b(?: each)?/;
/** "Cut the part where he coughs" takes one out, and splits nothing. */
const CHAPTERS = [
  near('split|chop|cut(?! (?:out )?(?:the|this|that) )', 30, 'chapters?|sections?|parts?'),
  says('', 'قسم'),
];

const TIME = String.raw`\d{1,2}(?::\d{2}){1,2}(?:\.\d+)?|\d+(?:\.\d+)?(?:\s*(?:s|secs?|seconds?|m|mins?|minutes?)\b)?`;
const FROM_TO = String.raw`from (?<from>${TIME})\s*(?:to|until|till|-)\s*(?<to>${TIME})`;
const AMOUNT = String.raw`\d+(?:\.\d+)?\s*(?:s|secs?|seconds?|m|mins?|minutes?)`;
const EDGE = String.raw`(?<edge>first|opening|last|final) (?<amount>${AMOUNT})\b`;
const KEEP = 'keep|only|just|trim (?:it )?to';
const CUT = 'cut|remove|delete|drop|trim off|lose';
/** In "keep my name there from 0:10 to 0:40" it may be that of something else. Captions have none of their own. */
const STRETCH = new RegExp(
  String.raw`\b(?:${KEEP}|${CUT}|captions)(?: (?:${KEEP}|it|out|all|everything|the|part|video))* (?:${FROM_TO}|${EDGE})`,
);

const LOWER_THIRD = says(
  'lower[- ]?third|name tag|name title|name card|my name (?:on|at)(?: screen)?',
  'اسمي على',
);
const FIGURES = 'stats?|numbers?|figures?';
const STATS = [
  near(`${FIGURES}|statistics|data`, 40, 'on screen|show|pop|appear|when'),
  near('show|put|pop', 30, FIGURES),
  says('', 'الأرقام على الشاشة'),
];
const GRAPHICS = says('motion graphics|graphics|overlays?|animations?|titles?');
const PROGRESS = says('progress bar', 'شريط التقدم');
const END_CARD = /\b(?:end card|outro|call to action|cta)\b(?:[^"]{0,30}"(?<line>[^"]{2,80})")?/i;
const CUT_PHRASE =
  /\b(?:cut|remove|delete)\s+(?:the (?:part|bit) where (?:i|he|she|they) says?\s+)?"(?<phrase>[^"]{2,80})"/gi;

const AUDIO_FILE = /\.(?:mp3|m4a|wav|aac|ogg|opus|flac)$/i;
const NO_MUSIC = [
  near('no|remove|without|take out|drop', 15, 'music'),
  says('', '(?:بدون|من غير|شيل) (?:ال)?موسيقى'),
];
const MUSIC = says('music|song|track|beat', 'موسيقى|مزيكا');
const LOUDER = says('louder|boost|turn (?:it )?up', 'علي الصوت');
const QUIETER = says('quieter|softer|turn (?:it )?down|lower the volume', 'وطي الصوت');

const DESCRIBE = says(
  "describe|what['’]?s in|what is in|what happens|summari[sz]e|what does (?:he|she|it|they) (?:say|talk)",
  'وصف|[اإ]يه اللي في|لخص',
);

/** Arabic vowel marks, and the name of the recording. */
const MARKS_AND_FILES = /[\u064B-\u0652\u0640]|\S+\.(?:[a-z][a-z\d]{2,3}|MP4|MOV)\b/g;

/** Words that ask for nothing by themselves. */
const SMALL_WORDS = wordSet(`
  a an the my our your this that these it its it's is i me we you some all any every each and also then now please
  in on at to of for with up into from by can could would like want need make add put give get create show use have
  turn do be just video recording footage thanks
  ال في على لي من ده دي هذا الفيديو فيديو ضيف ضيفي حط حطي خلي خليه خليها اعمل اعملي عايز ممكن لو سمحت فضلك`);

/** What else is asked for. "Cut the silences and the progress bar" adds none, and is left unread. */
function adds(request: RequestText, ...patterns: readonly RegExp[]): boolean {
  const between = `(?:(?!${NEXT_WISH})[^.,،])*?(?!${NEXT_WISH})`;
  const removed = patterns.map(({ source }) => new RegExp(`(?:${REMOVING.source})${between}(?:${source})`));
  return !request.has(...removed) && request.reads(...patterns);
}

function captionsIn(request: RequestText): EditPlan {
  if (request.reads(...CAPTIONS_OFF)) return { captions: { on: false } };
  if (!adds(request, CAPTIONS_ON)) return {};
  const style = CAPTION_STYLES.find(([, pattern]) => request.reads(pattern))?.[0];
  const position = request.reads(TOP) ? 'top' : request.reads(CENTRE) ? 'center' : undefined;
  return { captions: { on: true, ...(style && { style }), ...(position && { position }) } };
}

function foundCutsIn(request: RequestText): EditPlan {
  const isUndone = request.has(...UNDO);
  const silences = request.reads(SILENCES);
  const fillers = (isUndone || request.has(REMOVING)) && request.reads(FILLERS);
  if (!silences && !fillers) return {};
  request.reads(REMOVING);
  if (isUndone && request.reads(...UNDO)) return { undo: silences ? 'silences' : 'fillers' };
  return { ...(silences && { silences }), ...(fillers && { fillers }) };
}

/** "The last 5 seconds" of a recording whose length is unknown are nowhere. */
function edgeOf(edge: string, ms: number, durationMs: number): Stretch {
  if (/first|opening/.test(edge)) return { fromMs: 0, toMs: ms };
  return { fromMs: Math.max(0, durationMs - ms), toMs: durationMs };
}

function stretchIn(request: RequestText, durationMs: number): EditPlan {
  const timeIn = (text = '') => parseTime(text) ?? 0;
  const { from, to, edge, amount } = request.find(STRETCH);
  const stretch = edge
    ? edgeOf(edge, timeIn(amount), durationMs)
    : { fromMs: timeIn(from), toMs: timeIn(to) };
  if (stretch.toMs <= stretch.fromMs) return {};
  request.reads(STRETCH);
  return request.has(says(KEEP)) && !request.has(says(CUT)) ? { keep: [stretch] } : { cut: [stretch] };
}

function frameIn(request: RequestText): EditPlan {
  const isShort = request.has(SHORTS);
  const format = FORMATS.find(([, pattern], at) => request.reads(pattern) || (at === 0 && isShort))?.[0];
  const isLeft = request.reads(near(FOCUS, 20, 'left'));
  const focus = isLeft ? 0.25 : request.reads(near(FOCUS, 20, 'right')) ? 0.75 : 0;
  return { ...(format && { format }), ...(request.reads(FIT) && { fit: true }), ...(focus && { focus }) };
}

/** Shorts are cut "by chapter" too, and chapters are as many as there are. */
function clipsIn(request: RequestText): EditPlan {
  const isMade = request.has(CLIPS) && request.has(MAKING);
  const isSplit = request.reads(...CHAPTERS);
  if (!isMade && !isSplit) return {};
  request.reads(CLIPS);
  if (!isMade) return { chapters: true };
  const { count = 'three' } = request.find(CLIPS);
  const { seconds = '60' } = request.find(CLIP_SECONDS);
  request.reads(CLIP_SECONDS, MAKING);
  return {
    shorts: { count: clamp(COUNTS[count] ?? Number(count), 1, 10), seconds: clamp(Number(seconds), 10, 180) },
  };
}

function graphicsIn(request: RequestText): EditPlan {
  const lowerThird = adds(request, LOWER_THIRD);
  const stats = adds(request, ...STATS);
  return {
    ...(lowerThird && { lowerThird }),
    ...(stats && { stats }),
    ...(!lowerThird && !stats && adds(request, GRAPHICS) && { graphics: true }),
    ...(adds(request, PROGRESS) && { progress: true }),
  };
}

function soundIn(request: RequestText, media: readonly string[]): EditPlan {
  const stepDb = request.reads(LOUDER) ? 4 : request.reads(QUIETER) ? -4 : 0;
  const volume = stepDb && { volumeDb: stepDb };
  if (request.reads(...NO_MUSIC)) return { music: null, ...volume };
  const isNamed = adds(request, MUSIC);
  const file = media.find((path) => AUDIO_FILE.test(path));
  if (file) return { music: file, ...volume };
  // "Make the music louder" is about the music that is there.
  if (isNamed && stepDb) return { musicStepDb: stepDb };
  return { ...(isNamed && { musicMissing: true }), ...volume };
}

export interface ReadRequest {
  plan: EditPlan;
  /** The words that no rule has read. */
  unread: string[];
}

function read(given: string, media: readonly string[], durationMs: number): ReadRequest {
  const endCard = END_CARD.exec(given);
  const words = [...given.matchAll(CUT_PHRASE)].map(({ groups }) => groups?.phrase ?? '');
  const unquoted = given.replace(END_CARD, ' ').replace(CUT_PHRASE, ' ');
  const plain = unquoted.replace(QUOTE, ' ').replace(MARKS_AND_FILES, '').toLowerCase();
  const request = new RequestText(` ${westernDigits(collapseSpaces(plain))} `);
  const plan: EditPlan = {
    ...stretchIn(request, durationMs),
    ...clipsIn(request),
    ...captionsIn(request),
    ...foundCutsIn(request),
    ...(words.length > 0 && { words }),
    ...frameIn(request),
    ...graphicsIn(request),
    ...(endCard && { endCard: endCard.groups?.line ?? '' }),
    ...soundIn(request, media),
  };
  if (plan.shorts) plan.format ??= '9:16';
  const isDescribed = request.reads(DESCRIBE);
  // "Bring back the captions" puts no cuts back.
  if (isEmptyPlan(plan) && request.reads(...UNDO)) plan.undo = 'all';
  else if (isEmptyPlan(plan) && isDescribed) return { plan: { describe: true }, unread: [] };
  return { plan, unread: [...request.wordsLeft(SMALL_WORDS), ...quotesIn(unquoted)] };
}

/** Whose name the request gives. */
export function introduced(request: string): Introduction | null {
  return introductionIn(request, (text) => !isEmptyPlan(read(text, [], 0).plan));
}

/** `media` are files that came with the request. Who introduces themselves wants to be named. */
export function parseRequest(given: string, media: readonly string[] = [], durationMs = 0): ReadRequest {
  const request = withPlainQuotes(given);
  const introduction = introduced(request);
  const { plan, unread } = read(introduction?.rest ?? request, media, durationMs);
  if (introduction?.isOneself) return { plan: { ...plan, lowerThird: true }, unread };
  return introduction && !plan.lowerThird ? read(request, media, durationMs) : { plan, unread };
}
