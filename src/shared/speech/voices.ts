// The languages that can be read aloud, and the voice for each. The first Kokoro voice of a language is its usual one.

export type Engine = 'kokoro' | 'piper' | 'windows';

export const GENDERS = ['female', 'male'] as const;
export type Gender = (typeof GENDERS)[number];

interface Voice {
  id: string;
  label: string;
  gender: Gender;
}

export interface PiperVoice extends Voice {
  /** Its folder in the public collection of Piper voices. */
  path: string;
  /** Of the model file. */
  approxBytes: number;
}

export interface LanguageVoices {
  code: string;
  label: string;
  native: string;
  /** The voice of espeak-ng that turns its text into phonemes. None where there is no local voice. */
  espeak?: string;
  engine: Engine;
  kokoro?: readonly Voice[];
  piper?: PiperVoice;
  /** Its missing vowel marks are filled in first. */
  diacritise?: boolean;
  /** How well it is read, for the user. */
  caveat?: string;
}

export const DEFAULT_VOICE = 'af_heart';
export const DEFAULT_LANGUAGE = 'en';

const MIB = 1024 ** 2;

const female = (id: string, label: string): Voice => ({ id, label, gender: 'female' });
const male = (id: string, label: string): Voice => ({ id, label, gender: 'male' });

/** A voice's id and folder are both made of its locale, its speaker or corpus, and its quality. */
function piper(locale: string, name: string, label: string, gender: Voice['gender'], mib = 60): PiperVoice {
  return {
    id: `${locale}-${name}-medium`,
    label,
    gender,
    path: `${locale.slice(0, 2)}/${locale}/${name}/medium`,
    approxBytes: mib * MIB,
  };
}

function windowsCaveat(segmenter: string, language: string): string {
  return `Read by the Windows voice for now. The local voice needs ${segmenter}, which is not in this build — if Windows has no ${language} voice installed, nothing will be read aloud.`;
}

export const LANGUAGE_VOICES: readonly LanguageVoices[] = [
  {
    code: 'en',
    label: 'English',
    native: 'English',
    espeak: 'en-us',
    engine: 'kokoro',
    kokoro: [
      female(DEFAULT_VOICE, 'Heart — warm, American'),
      female('af_bella', 'Bella — bright, American'),
      female('af_nicole', 'Nicole — soft, American'),
      female('af_nova', 'Nova — clear, American'),
      female('af_sarah', 'Sarah — even, American'),
      female('af_sky', 'Sky — light, American'),
      female('bf_emma', 'Emma — British'),
      male('bm_george', 'George — British'),
      male('am_michael', 'Michael — American'),
      male('am_puck', 'Puck — American'),
    ],
  },
  {
    code: 'ar',
    label: 'Arabic',
    native: 'العربية',
    espeak: 'ar',
    engine: 'piper',
    piper: piper('ar_JO', 'kareem', 'Kareem', 'male'),
    diacritise: true,
    caveat:
      'Reads in Modern Standard Arabic pronunciation. The missing vowels are filled in before reading, so most words sound right; Egyptian colloquial words may be read with their formal vowels.',
  },
  {
    code: 'es',
    label: 'Spanish',
    native: 'Español',
    espeak: 'es',
    engine: 'kokoro',
    kokoro: [female('ef_dora', 'Dora'), male('em_alex', 'Alex')],
  },
  {
    code: 'fr',
    label: 'French',
    native: 'Français',
    espeak: 'fr',
    engine: 'kokoro',
    kokoro: [female('ff_siwis', 'Siwis')],
  },
  {
    code: 'de',
    label: 'German',
    native: 'Deutsch',
    espeak: 'de',
    engine: 'piper',
    piper: piper('de_DE', 'thorsten', 'Thorsten', 'male'),
  },
  {
    code: 'hi',
    label: 'Hindi',
    native: 'हिन्दी',
    espeak: 'hi',
    engine: 'kokoro',
    kokoro: [female('hf_alpha', 'Alpha'), male('hm_omega', 'Omega')],
  },
  {
    code: 'it',
    label: 'Italian',
    native: 'Italiano',
    espeak: 'it',
    engine: 'kokoro',
    kokoro: [female('if_sara', 'Sara'), male('im_nicola', 'Nicola')],
  },
  {
    code: 'pt',
    label: 'Portuguese',
    native: 'Português',
    espeak: 'pt-br',
    engine: 'kokoro',
    kokoro: [female('pf_dora', 'Dora'), male('pm_alex', 'Alex')],
  },
  {
    code: 'ru',
    label: 'Russian',
    native: 'Русский',
    espeak: 'ru',
    engine: 'piper',
    piper: piper('ru_RU', 'irina', 'Irina', 'female'),
  },
  {
    code: 'tr',
    label: 'Turkish',
    native: 'Türkçe',
    espeak: 'tr',
    engine: 'piper',
    piper: piper('tr_TR', 'dfki', 'DFKI', 'male'),
  },
  {
    code: 'pl',
    label: 'Polish',
    native: 'Polski',
    espeak: 'pl',
    engine: 'piper',
    piper: piper('pl_PL', 'gosia', 'Gosia', 'female'),
  },
  {
    code: 'nl',
    label: 'Dutch',
    native: 'Nederlands',
    espeak: 'nl',
    engine: 'piper',
    piper: piper('nl_NL', 'mls', 'MLS', 'male', 73),
  },
  {
    code: 'fa',
    label: 'Persian',
    native: 'فارسی',
    espeak: 'fa',
    engine: 'piper',
    piper: piper('fa_IR', 'amir', 'Amir', 'male'),
  },
  {
    code: 'uk',
    label: 'Ukrainian',
    native: 'Українська',
    espeak: 'uk',
    engine: 'piper',
    piper: piper('uk_UA', 'ukrainian_tts', 'Ukrainian TTS', 'female', 73),
  },
  {
    code: 'ja',
    label: 'Japanese',
    native: '日本語',
    engine: 'windows',
    caveat: windowsCaveat('a Japanese word segmenter', 'Japanese'),
  },
  {
    code: 'zh',
    label: 'Chinese',
    native: '中文',
    engine: 'windows',
    caveat: windowsCaveat('pinyin conversion', 'Chinese'),
  },
];

export function voicesFor(code: string | undefined): LanguageVoices | undefined {
  return LANGUAGE_VOICES.find((language) => language.code === code);
}

export function espeakFor(code: string): string | undefined {
  return voicesFor(code)?.espeak;
}

export function engineFor(code: string): Engine {
  return voicesFor(code)?.engine ?? 'windows';
}

/** The wanted voice where it speaks the language, else the language's own; of a woman or a man where it has both. */
export function voiceFor(code: string, wanted?: string, gender?: Gender): Voice | undefined {
  const { piper: own, kokoro = [] } = voicesFor(code) ?? {};
  const usual = own ?? kokoro.find(({ id }) => id === wanted) ?? kokoro[0];
  if (!gender || usual?.gender === gender) return usual;
  return kokoro.find((voice) => voice.gender === gender) ?? usual;
}

export const voiceIdFor = (code: string, wanted?: string) => voiceFor(code, wanted)?.id;

/** The voices that the settings and the reader offer. "Heart — warm, American" is Heart, who is "warm". */
export const englishVoiceChoices = (voicesFor('en')?.kokoro ?? []).map(({ id, label }) => {
  const [name = '', about = ''] = label.split(' — ');
  return { id, name, note: about.split(',', 1).join() };
});
