// The words by which a request for a video is known, in English and Arabic. English ones count as whole words, Arabic
// ones anywhere.
import { either } from '../../../../shared/text/phrases.ts';

function anyOf(english: string[], arabic: string[] = []): RegExp {
  const whole = String.raw`\b${either(...english)}\b`;
  return new RegExp(arabic.length > 0 ? `${whole}|${either(...arabic)}` : whole, 'i');
}

const REPORT = 'report|result|answer|research|doc|document|summary|file|pdf';
const RECORDING = 'videos?|clips?|footage|recordings?|vlog|podcast|interview|stream|webinar|call';

export const VIDEO_NOUN = anyOf(
  ['videos?|clip|reels?|shorts?|tiktok|explainer|motion(?: )?graphics?|animation|animated video'],
  ['فيديو|فديو|ريل|مقطع'],
);

export const MAKE_VERB = anyOf(
  [
    'make|create|build|produce|generate|turn|convert|render|put together|do',
    'give me|i want|i need|can you make',
  ],
  ['اعمل|اصنع|[أا]نشئ|سوي|سوّي|حول|حوّل|عايز|اريد|أريد|بدي|[أا]بغى|جهز|جهّز'],
);

/** These outweigh a word of `NOT_MAKING`. */
export const STRONG_MAKE = anyOf(
  ['make|create|build|produce|generate|turn|convert|render'],
  ['اعمل|اصنع|[أا]نشئ|حول|حوّل|سوي'],
);

export const NOT_MAKING = anyOf([
  "watch|play|pause|open|find|search|download|transcribe|summari[sz]e|what'?s in|what is in",
  'caption this youtube|youtube\\.com|youtu\\.be|record (?:my )?screen',
]);

/** Points at what came last. */
export const DEICTIC = anyOf(
  [
    `(?:make|turn|convert|put) (?:that|this|it|the (?:last )?(?:${REPORT}))`,
    '(?:that|this|it) (?:into )?(?:a )?video',
  ],
  ['(?:هذا|ده|دا|هذه|هاد)\\s*(?:ل|الى|إلى)?\\s*فيديو|اعمله فيديو|اعملها فيديو|حوله|حولها'],
);

/** A topic that only points at what came last. */
export const POINTS_BACK = new RegExp(
  `^(?:${[
    'an?|the|it|this|that|(?:that|this) a',
    `(?:that|this|the|your)(?: (?:last|latest|previous))? (?:${REPORT})`,
    '(?:ده|دا|دي|هذا|هذه|كده)',
    '(?:ال)?(?:تقرير|بحث|ملخص|نتيجة|إجابة|اجابة|ملف)(?: (?:ده|دا|دي|هذا|هذه|الأخير|الاخير|الأخيرة|الاخيرة))?',
  ].join('|')})$`,
  'i',
);

export const FILE_WORD = /[\w-]+\.(?:pdf|docx?|md|txt|csv|xlsx?|json)\b/i;

export const MEDIA_WORD = new RegExp(
  [
    anyOf(
      [
        'my recording|(?:my )?screen(?: )?recording',
        'my (?:photos?|pictures?|images?|screenshots?|footage|clips?)',
        'these (?:photos?|pictures?|images?|clips?)',
      ],
      ['تسجيل الشاشة|صوري|الصور'],
    ).source,
    String.raw`\.(?:mp4|mov|mkv|webm|png|jpe?g|webp)\b`,
  ].join('|'),
  'i',
);

export const EDIT_FOOTAGE = anyOf(
  [
    'cut|trim|splice|captions?|subtitles?|(?:colou?r(?: )?)?grade|stabili[sz]e|reframe|crop (?:it|this)',
    '(?:remove|cut|drop) (?:out )?(?:the )?(?:silences?|pauses?|ums?|filler)|jump(?: )?cuts?|b-?roll',
    '(?:shorts|clips|reels) (?:out of|from) (?:this|that|it|my|the)|slice|chop',
    'highlights? (?:from|of) (?:this|my|the)',
    'edit (?:my|the|this|that) (?:video|clip|footage|recording|vlog|podcast|interview)',
  ],
  ['قص الفيديو|قصّ|اقطع|ترجم الفيديو|ترجمة الفيديو|عدل الفيديو|شورتس من'],
);

export const THEIR_FOOTAGE = new RegExp(
  [
    anyOf(
      [
        `(?:my|this|that|the|these|it) (?:${RECORDING})|(?:caption|subtitle|trim|cut|reframe) (?:it|this|that)`,
      ],
      ['الفيديو|التسجيل'],
    ).source,
    String.raw`\.(?:mp4|mov|mkv|webm|m4v)\b`,
  ].join('|'),
  'i',
);

/** The kind that is posted, and not one that is told: "the story of my grandfather". */
const POSTED_STORY = String.raw`(?<!\btell(?:s|ing)? (?:[\w'’]+ ){0,3})(?:story|stories)(?! (?:of|about|behind|how)\b)`;

/** The first row that matches decides. A written ratio comes after them. */
export const FORMAT_WORDS = [
  [
    '9:16',
    anyOf(
      [`vertical|upright|portrait|reels?|tiktok|shorts|youtube short|${POSTED_STORY}`],
      ['عمودي|طولي|ستوري|ريلز|تيك ?توك|شورتس'],
    ),
  ],
  [
    '16:9',
    anyOf(
      ['horizontal|landscape|youtube|widescreen|presentation|slides?'],
      ['أفقي|افقي|عرضي|يوتيوب|عرض تقديمي'],
    ),
  ],
  ['1:1', anyOf(['square|instagram post'], ['مربع'])],
] as const;

export const VOICEOVER = anyOf(
  [
    'voice[\\s-]*over|narrat\\w*|with (?:a )?(?:voice|narration)|with narrator|with a narrator',
    'read (?:it )?(?:out|aloud)|talking over',
  ],
  ['تعليق صوتي|بصوت|مع صوت'],
);
