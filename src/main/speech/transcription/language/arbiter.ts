// Whisper's language detection is unreliable on short clips, dialects and mixed speech. For one transcription, this
// decides what each request is pinned to, whether an answer is believed, and which language is reported.
import { hasArabic } from '../../../../shared/language/arabic.ts';
import {
  detectionIsAllowed,
  type LanguageChoice,
  resolveChoice,
} from '../../../../shared/language/languages.ts';
import { decodedInTheWrongScript } from '../../../../shared/language/scripts.ts';
import { pinForShortClip, SHORT_CLIP_MS } from '../../../../shared/transcription/short-clips.ts';
import { logger } from '../../../core/log/logger.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import type { DictationClip } from '../clip.ts';
import type { Reading, SpeechRequest } from '../cloud/request.ts';
import { acceptSecondPass, ARABIC_MODEL, isoLanguage } from './arabic-model.ts';
import { chooseDecode, describeDecode, type LanguageDecode, scored, UNSURE_DECODE } from './choose-decode.ts';
import {
  noteSettledLanguage,
  readArabicEarly,
  recentlySettled,
  speculate,
  type Speculation,
} from './early-arabic.ts';
import { decodePinned, MAX_LANGUAGE_CANDIDATES, pickLanguage } from './pinned-reading.ts';
import { englishInsteadOfArabic } from './plausibility.ts';
import {
  arabicInPlay,
  dictationModel,
  resolveTranscribeLanguage,
  sessionLanguageOf,
  sessionPin,
  type SpeechSettings,
} from './request-language.ts';

const log = logger('transcribe');

/** The reading to go on with, or the wish to send the same attempt again, pinned this time. */
type Ruling = Reading | 'ask again';

export class LanguageArbiter {
  readonly #settings: SpeechSettings;
  readonly #clip: DictationClip;
  readonly #signal: AbortSignal | undefined;
  readonly #live: boolean;
  readonly #choice: LanguageChoice;
  #pin = '';
  #fullReading: Speculation<LanguageDecode | null> | undefined;

  constructor(settings: SpeechSettings, clip: DictationClip, signal: AbortSignal | undefined, live: boolean) {
    this.#settings = settings;
    this.#clip = clip;
    this.#signal = signal;
    this.#live = live;
    this.#choice = resolveChoice(settings.language);
  }

  /** The language that an answer has made this call decide on; empty until then. */
  get pin(): string {
    return this.#pin;
  }

  /** Empty lets the recogniser detect the language. */
  languageToSend(): string {
    const explicit = resolveTranscribeLanguage(this.#settings, this.#clip);
    return (
      this.#pin ||
      sessionPin(this.#settings, this.#clip) ||
      pinForShortClip(this.#choice.languages, this.#clip.durationMs, explicit)
    );
  }

  /** Saves a round trip when this clip turns out to be Arabic, as the last one was. */
  anticipateArabic(): void {
    const [settings, clip] = [this.#settings, this.#clip];
    const question = {
      live: this.#live,
      arabicKnown: arabicInPlay(settings, clip),
      arabicEnabled: this.#choice.languages.includes('ar'),
      firstModel: dictationModel(settings, clip),
      arabicModel: ARABIC_MODEL,
      pinnedTo: isoLanguage(
        clip.forceLanguage || sessionPin(settings, clip) || resolveTranscribeLanguage(settings),
      ),
      recent: recentlySettled(),
    };
    if (!FLAGS.multilingual || !readArabicEarly(question)) return;
    this.#startFullReading();
    log.info('the last dictation was Arabic — reading this clip on the full model alongside');
  }

  /** An attempt that is asked for again is pinned, so no step runs twice in one call. */
  async settle(answer: Reading, { model, language: sent }: SpeechRequest): Promise<Ruling> {
    const ruling = sent ? answer : await this.#checkDetection(answer, model);
    if (ruling === 'ask again') return ruling;
    const reading = this.#wantsFullReading(ruling, model)
      ? await this.#preferFullReading(ruling, model)
      : ruling;
    this.#fullReading?.cancel();
    // A cancelled extra reading looks like one that failed, and nothing may be settled on that.
    this.#signal?.throwIfAborted();
    this.#report(reading.language);
    const final =
      isoLanguage(sent || this.#pin) === 'ar' ? await this.#insistOnArabic(reading, model) : reading;
    this.#signal?.throwIfAborted();
    return final;
  }

  get #mayReread(): boolean {
    return FLAGS.multilingual && !this.#live;
  }

  #allows(language: string): boolean {
    return language !== '' && detectionIsAllowed(language, this.#choice);
  }

  #adopt(decode: LanguageDecode): Reading {
    this.#pin = decode.language;
    return decode;
  }

  #askAgain(language: string, why: string): Ruling {
    this.#pin = language;
    log.warn(why);
    return 'ask again';
  }

  async #checkDetection(answer: Reading, model: string): Promise<Ruling> {
    if (!answer.language) return answer;
    let ruling: Ruling = answer;
    if (!this.#allows(answer.language)) ruling = await this.#replaceStrayDetection(answer, model);
    else if (this.#isDoubtful(answer)) ruling = await this.#challenge(answer, model);
    if (ruling === 'ask again' || !decodedInTheWrongScript(ruling.text, ruling.language)) return ruling;

    const { language, text } = ruling;
    return this.#askAgain(
      language,
      `heard "${language}" but the text is not written in its alphabet — asking again pinned to "${language}" (${text.length} chars)`,
    );
  }

  async #replaceStrayDetection({ language: detected }: Reading, model: string): Promise<Ruling> {
    const { languages } = this.#choice;
    const stray = `detected "${detected}", which is not one of the enabled languages`;
    const enabled = languages.join(', ');
    const session = sessionLanguageOf(this.#clip);
    if (languages.length === 1 && this.#allows(session)) {
      return this.#askAgain(
        session,
        `${stray} (${enabled}) — this dictation is "${session}", asking again pinned to it`,
      );
    }

    const picked = await pickLanguage(this.#clip, model, this.#choice, this.#signal);
    if (picked) {
      log.warn(`${stray} (${enabled}) — re-decoded as "${picked.language}"`);
      return this.#adopt(picked);
    }
    const [first = 'en'] = languages;
    return this.#askAgain(first, `${stray}, and the comparison failed — asking again pinned to "${first}"`);
  }

  #isDoubtful(answer: Reading): boolean {
    if (!this.#mayReread || this.#choice.languages.length < 2) return false;
    if (decodedInTheWrongScript(answer.text, answer.language)) return false;
    const expected = sessionLanguageOf(this.#clip) || this.#clip.habitLanguage || '';
    return (expected !== answer.language && this.#allows(expected)) || scored(answer).score < UNSURE_DECODE;
  }

  async #challenge(answer: Reading, model: string): Promise<Reading> {
    if (this.#wantsFullReading(answer, model)) this.#startFullReading();
    const others = this.#choice.languages
      .filter((code) => code !== answer.language)
      .slice(0, MAX_LANGUAGE_CANDIDATES - 1);
    const challengers = await Promise.all(
      others.map((code) => decodePinned(this.#clip, model, code, this.#signal)),
    );
    const detected = scored(answer);
    const chosen = chooseDecode(detected, challengers, this.#clip.durationMs < SHORT_CLIP_MS);

    const scores = [detected, ...challengers].filter((decode) => decode !== null).map(describeDecode);
    const against = `against the other chosen languages (${scores.join(', ')})`;
    if (chosen === detected) {
      log.info(`detected "${answer.language}" and it stands ${against}`);
      return answer;
    }
    log.warn(
      `detected "${answer.language}" but decoded ${against} "${chosen.language}" reads it better — keeping "${chosen.language}"`,
    );
    return this.#adopt(chosen);
  }

  #wantsFullReading({ language, text }: Reading, model: string): boolean {
    return this.#mayReread && language === 'ar' && model !== ARABIC_MODEL && hasArabic(text);
  }

  #startFullReading(): Speculation<LanguageDecode | null> {
    const read = (signal: AbortSignal) => decodePinned(this.#clip, ARABIC_MODEL, 'ar', signal, true);
    return (this.#fullReading ??= speculate(read, this.#signal));
  }

  async #preferFullReading(reading: Reading, model: string): Promise<Reading> {
    const startedEarly = this.#fullReading !== undefined;
    const full = await this.#startFullReading().result;
    if (startedEarly) {
      log.info(
        `the full model's Arabic reading was started early — it ${full ? 'answered' : 'did not answer'}`,
      );
    }
    if (!full || !acceptSecondPass(reading.text, full.text)) return reading;
    log.info(
      `heard as Arabic by ${model} — the full model's reading replaces it (${reading.text.length} → ${full.text.length} chars)`,
    );
    return this.#adopt(full);
  }

  #report(detected: string): void {
    const { durationMs, onSessionLanguage, onLanguage } = this.#clip;
    const language = this.#pin || detected;
    if (this.#allows(detected) && durationMs >= SHORT_CLIP_MS) {
      onSessionLanguage?.(language);
      if (!this.#live) noteSettledLanguage(language);
    } else if (this.#allows(detected)) {
      log.info(
        `heard "${detected}" on ${Math.round(durationMs)}ms — too little to settle the dictation's language, letting the next piece decide`,
      );
    }
    if (language && (!FLAGS.multilingual || this.#allows(language))) onLanguage?.(language);
  }

  /** English words in the prompt can make the recogniser translate, so the clip is read once more without one. */
  async #insistOnArabic(reading: Reading, model: string): Promise<Reading> {
    if (!this.#mayReread || !englishInsteadOfArabic(reading.text)) return reading;
    const bare = await decodePinned(this.#clip, model, 'ar', this.#signal);
    if (!bare || !hasArabic(bare.text) || englishInsteadOfArabic(bare.text)) return reading;
    log.warn(
      `pinned to Arabic but answered in English — the bare Arabic decode replaces it (${reading.text.length} → ${bare.text.length} chars)`,
    );
    return bare;
  }
}
