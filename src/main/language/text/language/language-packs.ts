// What the clean-up model is told about each dictation language.
import {
  DICTATION_LANGUAGES,
  isDictationLanguage,
  type LanguageCode,
} from '../../../../shared/language/languages.ts';

export interface LanguagePack {
  code: LanguageCode;
  name: string;
  marks: { full: string; comma: string; question: string };
  hasCase: boolean;
  /** Hesitation sounds and empty hedges. */
  fillers: readonly string[];
  /** Written with spaces between its words. */
  wordLevel: boolean;
  notes: readonly string[];
}

const LATIN = { marks: { full: '.', comma: ',', question: '?' }, hasCase: true, wordLevel: true };

const PACKS: Record<LanguageCode, Omit<LanguagePack, 'code'>> = {
  en: { ...LATIN, name: 'English', fillers: ['um', 'uh', 'er', 'erm', 'you know', 'I mean'], notes: [] },
  ar: {
    name: 'Arabic',
    marks: { full: '.', comma: '،', question: '؟' },
    hasCase: false,
    wordLevel: true,
    fillers: ['امم', 'إمم', 'ااا', 'يعني'],
    notes: [
      "Keep the speaker's dialect. Egyptian, Levantine, Gulf and Maghrebi words and grammar are correct as spoken: never rewrite them into Modern Standard Arabic.",
      'Add no diacritics, and leave digits in the form they came in.',
      'An English word inside an Arabic sentence stays in Latin letters, after الـ too.',
    ],
  },
  es: {
    ...LATIN,
    name: 'Spanish',
    fillers: ['eh', 'em', 'este', 'o sea', 'pues'],
    notes: [
      'Open a question with ¿ and an exclamation with ¡, at the point where it begins.',
      "Keep the speaker's regional forms, such as vos, vosotros or ustedes.",
    ],
  },
  fr: {
    ...LATIN,
    name: 'French',
    fillers: ['euh', 'heu', 'bah', 'ben', 'du coup', 'genre'],
    notes: [
      'Put a space before ? ! : and ; and quote with « and ».',
      'Keep accents, on capitals too, and keep tu or vous as spoken.',
    ],
  },
  de: {
    ...LATIN,
    name: 'German',
    fillers: ['äh', 'ähm', 'öhm', 'hm', 'halt', 'sozusagen'],
    notes: [
      'As an exception to the rule on case, every noun and the formal Sie begin with a capital.',
      'Set off subordinate clauses with commas, and never split a compound word.',
    ],
  },
  zh: {
    name: 'Chinese',
    marks: { full: '。', comma: '，', question: '？' },
    hasCase: false,
    wordLevel: false,
    fillers: ['嗯', '呃', '那个', '就是说'],
    notes: [
      'Use full-width marks with no spaces around them, and 、 between the items of a list.',
      'Never convert between simplified and traditional characters.',
    ],
  },
  ja: {
    name: 'Japanese',
    marks: { full: '。', comma: '、', question: '？' },
    hasCase: false,
    wordLevel: false,
    fillers: ['えーと', 'えー', 'あのー', 'そのー', 'うーん'],
    notes: [
      'Use full-width marks with no spaces around them, and quote with 「 and 」.',
      'Keep the level of politeness, and never swap kana for kanji or kanji for kana.',
    ],
  },
  hi: {
    name: 'Hindi',
    marks: { full: '।', comma: ',', question: '?' },
    hasCase: false,
    wordLevel: true,
    fillers: ['अं', 'उम्म', 'हम्म', 'मतलब'],
    notes: [
      'English words are a normal part of spoken Hindi. Leave each in the script it came in, untranslated.',
    ],
  },
};

/** English for a code that has no pack. */
export function languagePack(code: string): LanguagePack {
  const known = isDictationLanguage(code) ? code : 'en';
  return { code: known, ...PACKS[known] };
}

export function packedLanguages(): LanguageCode[] {
  return DICTATION_LANGUAGES.map(({ code }) => code);
}
