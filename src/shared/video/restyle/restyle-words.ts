// The words by which people ask for another look, length or format, in English and Arabic.
import { wordSet } from '../../text/word-sets.ts';
import type { FormatId } from '../formats.ts';
import type { PresetId } from '../storyboard.ts';

/** In a list, "|" stands between the entries, and a blank for any run of white space. */
type Phrases = string;

/** What a group of words asks for. `anywhere` ones count inside longer words too. */
export interface PhraseGroup {
  words: Phrases;
  anywhere?: Phrases;
}

export const CALMER: PhraseGroup = {
  words:
    'calmer|calm down|calmer down|slower|gentler|softer|less energy|less energetic|less busy|relax|relaxed',
  anywhere: 'أهدأ|اهدى|أبطأ|ابطأ|هادي|هادئ',
};
export const PUNCHIER: PhraseGroup = {
  words: 'punchier|punchy|faster|snappier|more energy|more energetic|more dynamic|livelier|hype|hyper',
  anywhere: 'أسرع|اسرع|حماس|أقوى|اقوى',
};
export const SMOOTH: PhraseGroup = {
  words: String.raw`smooth|smoother|60\s?fps|sixty fps`,
  anywhere: 'أنعم|انعم|سلس',
};
export const NORMAL_FPS: PhraseGroup = { words: String.raw`30\s?fps` };

export const SHORTER: PhraseGroup = {
  words: 'shorter|shorten|quicker|tighter|cut it down|أقصر|اقصر|قصّره|قصره|قصرها',
};
export const LONGER: PhraseGroup = { words: 'longer|lengthen|extend it|أطول|اطول|طوّله|طوله|طولها' };

export const FORMAT_WORDS: readonly [FormatId, PhraseGroup][] = [
  ['9:16', { words: 'vertical|portrait|reels?|tiktok|shorts|طولي|عمودي|رأسي|راسي' }],
  ['16:9', { words: 'horizontal|landscape|widescreen|wide|youtube|عرضي|أفقي|افقي' }],
  ['1:1', { words: 'square|مربع|مربّع' }],
];

export const OTHER_STYLE: PhraseGroup = {
  words: [
    '(?:another|different|other|next|new) (?:style|look|theme|design)',
    'switch (?:the )?style',
    'ستايل (?:تاني|ثاني|آخر|اخر)',
    'شكل (?:تاني|ثاني|آخر|اخر)',
    'نمط (?:آخر|اخر|تاني)',
  ].join('|'),
};

export const BLACK: PhraseGroup = {
  words: 'black|mono|monochrome|monochromatic|grayscale|greyscale',
  anywhere: 'أسود|اسود|سوداء|سودا',
};
export const WHITE: PhraseGroup = {
  words: 'white|minimal|minimalist|minimalistic|بسيط|مينيمال',
  anywhere: 'أبيض|ابيض|بيضاء|بيضا',
};
export const DARK: PhraseGroup = {
  words: 'dark(?:er)?|dark mode|night|moody|غامق|أغمق|اغمق|داكن|أدكن|ادكن|دارك|ليلي',
};
export const LIGHT: PhraseGroup = {
  words: 'light(?:er)?|light mode|bright(?:er)?|فاتح|أفتح|افتح|فاتحة|لايت|نهاري',
};

/** The first group that matches wins. */
export const PRESET_WORDS: readonly [PresetId, PhraseGroup][] = [
  ['glossy_grid', { words: 'glossy(?: grid)?|studio|grid|beige|استوديو' }],
  ['midnight', { words: 'midnight|منتصف الليل' }],
  ['clean_product', { words: 'clean(?: product)?|saas|نقي|نظيف' }],
  ['bold_pop', { words: 'bold(?: pop)?|pop|punchy look|جريء|جرئ' }],
  ['terminal_finance', { words: 'terminal(?: finance)?|finance look|markets?|bloomberg|أسواق|اسواق|بورصة' }],
  ['warm_story', { words: 'warm(?: story)?|storytelling|cozy|دافئ|دافي|حكاية' }],
];

export const COLOR_NAMES = {
  red: '#e8343d',
  orange: '#f0702e',
  amber: '#f2a516',
  yellow: '#f5c518',
  green: '#1f9d55',
  teal: '#10a39a',
  cyan: '#12a4d9',
  blue: '#2f6bff',
  navy: '#1e3a8a',
  indigo: '#3b5bdb',
  purple: '#7a3e9d',
  pink: '#e64980',
  gold: '#b07d2b',
  brown: '#8a5a3b',
} as const;
type ColorName = keyof typeof COLOR_NAMES;

export const COLOR_SYNONYMS: Readonly<Record<string, ColorName>> = {
  violet: 'purple',
  magenta: 'pink',
  golden: 'gold',
  crimson: 'red',
  scarlet: 'red',
  turquoise: 'teal',
  'navy blue': 'navy',
  'dark blue': 'navy',
  'sky blue': 'cyan',
  'light blue': 'cyan',
};

/** Found anywhere in the text. */
export const AR_COLORS: Readonly<Record<string, ColorName>> = {
  أحمر: 'red',
  احمر: 'red',
  حمراء: 'red',
  حمرا: 'red',
  أزرق: 'blue',
  ازرق: 'blue',
  زرقاء: 'blue',
  زرقا: 'blue',
  كحلي: 'navy',
  أخضر: 'green',
  اخضر: 'green',
  خضراء: 'green',
  خضرا: 'green',
  ذهبي: 'gold',
  دهبي: 'gold',
  بنفسجي: 'purple',
  موف: 'purple',
  برتقالي: 'orange',
  برتقاني: 'orange',
  أصفر: 'yellow',
  اصفر: 'yellow',
  صفراء: 'yellow',
  وردي: 'pink',
  بمبي: 'pink',
  بينك: 'pink',
  بني: 'brown',
  تركواز: 'teal',
  سماوي: 'cyan',
};

/** Words that may surround a restyle without asking for anything more. */
export const EN_FILLER = wordSet(`
  make it its it's the a an video clip please pls plz more much bit little a-bit and or color colour colors colours
  colored coloured change to use using in into try can could would you mode theme version look feel with accent accents
  instead go set turn switch me give lets let's let be should way ok okay now also but then keep everything all of
  so really very just tone palette scheme i want wanted need like prefer for this that one some seconds
  second secs sec s minutes minute min mins long slightly lot way format shape size ratio aspect make's do maybe hey
  thanks thank whole entire vibe overall can't cant something is`);

export const AR_FILLER = wordSet(`
  خلي خليه خليها خلّي خلّيه خلّيها اجعل اجعله اجعلها اعمل اعمله اعملها عايز عاوز عايزه عاوزه أريد اريد ممكن لو سمحت من
  فضلك الفيديو فيديو اللون لون الألوان الالوان باللون شوية شويه شوي أكثر اكثر أكتر اكتر يكون تكون على الى إلى النمط نمط
  الستايل ستايل شكل الشكل مود الوضع وضع جرب جربي بقى كده كدا كدة في بال ال ب ل لل و يا ثانية ثواني ثانيه دقيقة دقايق
  دقائق مدة المدة طول الطول خليه هو هي ده دي يبقى تبقى`);
