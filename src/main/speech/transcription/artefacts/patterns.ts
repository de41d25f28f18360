// What recognisers write when they are given silence, noise or music: mostly lines from the subtitles that they
// learned from. Each list is read by `either`, so a blank stands for any white space.
import { either, wholeText } from '../../../../shared/text/phrases.ts';

const JOINED = String.raw`[\s-]*`;
const COMMUNITY = String.raw`amara\.org`;
const ARABIC_LETTER = String.raw`[\u0600-\u06FF]`;
const ON_ITS_OWN = String.raw`(?=\s|$)`;
/** Not the first word of one, as in "Musik ist mein Leben". */
const WHOLE_SENTENCE = String.raw`(?:\s*[.!]${ON_ITS_OWN}|(?=\s*$))`;
const THANKS_IN_ARABIC = 'شكر[اً]*';

const anywhere = (pattern: string) => new RegExp(either(pattern), 'gim');
const afterSentence = (pattern: string, marks = '.!?') =>
  anywhere(String.raw`(?<=^|[${marks}])\s*${pattern}`);
const inBrackets = (words: string) => anywhere(String.raw`\[\s*(?:${words})\s*\]`);
const inParentheses = (words: string) => anywhere(String.raw`\(\s*(?:${words})\s*\)`);

const SOUNDS = 'applause|music|musique|musik|música|laughter|silence';
const NO_SPEECH = String.raw`blank[\s_]*audio|inaudible|no speech|indistinct(?: chatter)?|unintelligible|crosstalk`;
const ELLIPSIS = String.raw`(?:\.\.\.|…)`;

/** Applied in this order. */
export const ARTIFACT_PATTERNS: readonly RegExp[] = [
  // Caption credits.
  anywhere(`sous${JOINED}titrage soci[ée]t[ée] radio${JOINED}canada`),
  anywhere(`sous${JOINED}titres?(?: r[ée]alis[ée]s?)? par la communaut[ée](?: d'?\\s*${COMMUNITY})?`),
  anywhere(String.raw`sous${JOINED}(?:titres|titrage) (?:r[ée]alis[ée]s?|fait) par\b(?: [\w'-]+){0,4}`),
  anywhere(`untertitel (?:der|von|im auftrag von) ${COMMUNITY}(?:${JOINED}community)?`),
  anywhere(`legendas (?:pela|por) comunidade (?:de )?${COMMUNITY}`),
  anywhere(`subt[íi]tulos realizados por la comunidad de ${COMMUNITY}`),
  anywhere(`(?:sub)?titl?es? by the ${COMMUNITY} community`),
  anywhere(`\\b${COMMUNITY}\\b`),
  anywhere('sottotitoli e revisione a cura di'),
  anywhere('sottotitoli creati dalla comunit[àa]'),
  anywhere('subt[íi]tulos realizados por la comunidad'),

  // Sound tags and speaker labels.
  inBrackets(`${SOUNDS}|noise|sound`),
  inParentheses(SOUNDS),
  inBrackets(`${NO_SPEECH}|silence|background noise|static`),
  inParentheses(NO_SPEECH),
  anywhere(String.raw`(?:^|\s)${ELLIPSIS}(?:\s*${ELLIPSIS})+${ON_ITS_OWN}`),
  anywhere('♪.*♪'),
  anywhere(String.raw`\b(?:male|female) speaker\s*\d{1,2}\b\s*[,:.]?`),
  afterSentence(String.raw`speaker\s*\d{1,2}\s*:`),
  afterSentence(`(?:aplausos?|applaudissements|musique|música|musik|risas)${WHOLE_SENTENCE}`),

  // The same in Arabic: a translator's credit, "subscribe to the channel", "thanks for watching", "music".
  anywhere(String.raw`ترجم[ةه](?: و\s*تدقيق)?(?:\s*:)? نانسي قن[قك]ر${ARABIC_LETTER}*`),
  afterSentence(
    String.raw`(?:لا تنس(?:وا|ى|ي)? )?(?:ال)?اشتر[اك]*(?:وا)? (?:في|ب)\s*(?:ال)?قنا[ةه]${WHOLE_SENTENCE}`,
    '.!?؟',
  ),
  anywhere(`${THANKS_IN_ARABIC} (?:لكم )?(?:على (?:ال)?|لل|ل)مشاهد[ةه]${WHOLE_SENTENCE}`),
  afterSentence(`موسيقى${WHOLE_SENTENCE}`, '.!?؟'),
  afterSentence(
    String.raw`(?:و\s*)?(?:مترجم(?:ات|ة|ه|ين)?|ترجم[ةه]|تمت الترجم[ةه]) (?:من قبل|بواسط[ةه])` +
      `(?: ${ARABIC_LETTER}+){1,3}[.!]?${ON_ITS_OWN}`,
    '.!?؟',
  ),

  // The last words of videos, as a sentence of their own.
  afterSentence(`thanks?(?: you)? for watching(?: (?:(?:this|the|my|our) )?videos?)?${WHOLE_SENTENCE}`),
  afterSentence(
    `(?:please )?(?:don'?t forget to )?(?:like and subscribe|(?:like and )?subscribe to (?:my|our|the) channel)${WHOLE_SENTENCE}`,
  ),
  afterSentence(`(?:i'?ll )?see you (?:in )?the next video${WHOLE_SENTENCE}`),

  // Stray words, transcript credits, and the recogniser's own prompt.
  anywhere(String.raw`(?<=^|[.!?\s])ja da dachtel[.!]?${ON_ITS_OWN}`),
  anywhere(String.raw`\btranscription by (?:eso|castingwords)\b\.?(?: [\w'.-]+){0,3}`),
  anywhere(String.raw`\b(?:www\.)?zeoranger\.co\.uk\b`),
  /^[ \t]*subs?\s+by(?:\s+\S+){0,3}[ \t]*$/gim,
  afterSentence(`razene[.!,]?${ON_ITS_OWN}`),
  anywhere(String.raw`\bspellings? used in this recording:?[^.\n]{0,200}\.?`),
  /(?<![\s,;:])[\s,;:]*\brazene[.!,]?\s*$/gi,
];

const WORDLESS = [
  String.raw`you|\[?(?:music|applause|silence|blank_audio|inaudible|laughter)\]?`,
  String.raw`\((?:(?:upbeat |soft )?music|applause|silence)\)`,
].join('|');
const wholeCaption = (...captions: string[]) => wholeText(`${either(...captions)}[.!]?`, '[.!?]+');

/** Whole texts that a recogniser gives for noise, and that nobody dictates. */
export const NOISE_CAPTIONS = wholeCaption(WORDLESS);

/** Whole texts that a recogniser gives for a pause. The first are also said by people. */
export const STOCK_CAPTIONS = wholeCaption(
  'thank you very much|thanks?(?: you| for watching)?|bye(?: bye)?',
  `${THANKS_IN_ARABIC}(?: لكم| جزيلا[اً]*)?`,
  WORDLESS,
);
