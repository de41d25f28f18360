// The bar's states, and what moves it between them: the main process's messages, the user's clicks, and the outcome
// of each recording.
import type { EarconName } from '../../../../shared/audio/earcons.ts';
import { Emitter } from '../../../../shared/basics/emitter.ts';
import { isAbortError } from '../../../../shared/basics/errors.ts';
import { asRecord, asString } from '../../../../shared/basics/records.ts';
import { SECOND_MS, type Timer } from '../../../../shared/basics/time.ts';
import type { PageBridge } from '../../../../shared/bridge/contract.ts';
import { needsClipboardNotice, type DeliveryResult } from '../../../../shared/focus/delivery.ts';
import { languageName } from '../../../../shared/language/labels.ts';
import { said, type Sayable } from '../../../../shared/language/said.ts';
import type { BarStatus, DictationPurpose } from '../../../../shared/panels/bar.ts';
import { phrase } from '../../../kit/language/phrase.ts';
import type { BarMessage } from './bar-messages.ts';
import { AT_REST, isRecording, type RecorderSnapshot, type RecorderState } from './recorder-state.ts';
import type { FinalRecording, KeptRecording, Recording, RecordingOutcome } from '../recorder/recording.ts';
import { Take } from './take.ts';

const DONE_SHOW_MS = 1100;
const ERROR_SHOW_MS = 2600;
const NOTICE_SHOW_MS = 4500;
/** For whoever looks up only when the words are there, and reads them calmly. */
const READING_MS_PER_CHARACTER = 60;
const DONE_LONG_SHOW_MS = 20_000;
const PROCESSING_WATCHDOG_MS = 90_000;
const ELAPSED_REFRESH_MS = 500;

const NO_TEXT_BOX = phrase('No text box was selected — click one, then Paste.');
const DID_NOT_LAND = phrase("Didn't land? Click a text box, then Paste.");
const NOTHING_CAME_BACK = phrase('That dictation did not come back. Your audio was kept — try again.');
const NOTHING_CAPTURED = phrase('No audio was captured — try speaking longer or check your microphone');
const DICTATION_FAILED = phrase('Dictation failed');
const NO_MICROPHONE = phrase('Microphone unavailable');
const NOT_AGAIN = phrase('Could not transcribe that again.');
const MICROPHONE_LOST = phrase('The microphone was disconnected');
const MICROPHONE_MUTED = phrase('The microphone is muted');
const ON_THE_CLIPBOARD = phrase("Couldn't type it here — it's on your clipboard. Press Ctrl+V to paste.");

export interface RecorderParts {
  bridge: Pick<PageBridge, 'recording' | 'pill' | 'settings'>;
  newRecording(): Recording;
  samplesFor(audio: Uint8Array): Promise<Float32Array | undefined>;
  playCue(name: EarconName): void;
  translate(text: Sayable): string;
  /** The bar stays on the screen between dictations. */
  showsAtRest(): boolean;
}

function tell(call: Promise<unknown>): void {
  call.catch((error: unknown) => console.warn('[pill] could not reach the main process:', error));
}

function joined(...news: string[]): string {
  return [...new Set(news.filter(Boolean))].join(' · ');
}

export class DictationRecorder {
  readonly #parts: RecorderParts;
  readonly #changed = new Emitter();
  #snapshot = AT_REST;
  /** Those under way, until the main process has answered them or they are dropped. */
  readonly #takes = new Set<Take>();
  /** The one that the bar shows. */
  #latest: Take | undefined;
  #kept: KeptRecording | undefined;
  /** What is wrong with the microphone of the latest dictation. */
  #microphoneTrouble = '';
  /** What else the user has to know of it. Both are told when they come up, and again at the end. */
  #notice = '';
  /** What the user has to know of the dictations before it, which is told in the same way. */
  #earlierNews = '';
  #finalHadText = false;
  /** The latest request to record. The main process may have made another by the time that it hears of an end. */
  #request: number | undefined;
  /** The return to idle, or the watchdog while processing. */
  #stateTimer: Timer | undefined;
  #elapsedTimer: Timer | undefined;

  constructor(parts: RecorderParts) {
    this.#parts = parts;
  }

  readonly subscribe = this.#changed.on;
  readonly snapshot = (): RecorderSnapshot => this.#snapshot;
  readonly level = (): number => (this.#isRecording ? (this.#latest?.recording.level() ?? 0) : 0);

  /** Also while the last words are being written. */
  readonly start = (handsFree = false, purpose: DictationPurpose = 'type'): void => {
    if (this.#isRecording) return;
    // They have nothing to hand in, and one whose microphone never opens would hold up this one for ever.
    this.#drop([...this.#takes].filter(({ hears }) => !hears));
    const take = new Take(this.#parts.newRecording(), this.#request, this.#takes);
    this.#takes.add(take);
    this.#latest = take;
    // Of one that has ended, the user has been told.
    const isWriting = this.#snapshot.state === 'processing';
    this.#earlierNews = isWriting ? joined(this.#earlierNews, this.#notice, this.#microphoneTrouble) : '';
    this.#microphoneTrouble = '';
    this.#notice = '';
    void this.#record(take);
    tell(this.#parts.bridge.pill.setActive(true));
    this.#enter(handsFree ? 'handsfree' : 'listening', {
      message: this.#earlierNews,
      purpose,
      elapsed: 0,
      words: 0,
      heardLanguage: '',
    });
    this.#parts.playCue('start');
    const startedAt = Date.now();
    this.#elapsedTimer = setInterval(
      () => this.#update({ elapsed: Math.floor((Date.now() - startedAt) / SECOND_MS) }),
      ELAPSED_REFRESH_MS,
    );
  };

  readonly stop = (): void => {
    if (!this.#isRecording) return;
    this.#finish();
    this.#parts.playCue('stop');
  };

  /** Discards the dictation, or dismisses its result. */
  readonly cancel = (): void => {
    // The main process has pieces to abandon, and perhaps hands-free mode to end.
    if (this.#isBusy) tell(this.#parts.bridge.recording.cancel());
    this.#abandon();
  };

  readonly pasteHeld = (): void => tell(this.#pasteHeld());
  readonly redictate = (code: string): void => void this.#redictate(code);

  readonly receive = (message: BarMessage): void => {
    if (message.kind === 'push-start' || message.kind === 'hf-start') this.#request = message.request;
    switch (message.kind) {
      case 'push-start':
        return this.#startFor(message.purpose);
      case 'hf-start':
        return this.#startFor('type', true);
      case 'push-stop':
      case 'hf-stop':
        return this.stop();
      case 'hf-upgrade':
        return this.#update(this.#snapshot.state === 'listening' ? { state: 'handsfree' } : {});
      case 'hf-warning':
        return this.#update({ message: this.#parts.translate(message.text) });
      case 'cancel':
        // The main process may have got it since, and would write it.
        return this.#latest?.isHandedIn ? this.cancel() : this.#abandon();
      case 'reset':
        return this.#latest && !this.#latest.hears ? this.#giveUpMicrophone() : this.#abandon(this.#takes);
      case 'language':
        return this.#update({ heardLanguage: asString(message.text) });
      default:
        // News of an earlier dictation must not end the one being recorded, whose stop would then go unheard.
        if (this.#latest && !this.#latest.isHandedIn) this.#takeEarlierNews(message);
        else this.#showNews(message);
    }
  };

  dispose(): void {
    clearTimeout(this.#stateTimer);
    clearInterval(this.#elapsedTimer);
    this.#drop(this.#takes);
  }

  get #isRecording(): boolean {
    return isRecording(this.#snapshot.state);
  }

  get #isBusy(): boolean {
    return this.#isRecording || this.#snapshot.state === 'processing';
  }

  #update(changes: Partial<RecorderSnapshot>): void {
    this.#snapshot = { ...this.#snapshot, ...changes };
    this.#changed.emit();
  }

  #enter(state: RecorderState, changes: Partial<RecorderSnapshot> = {}, idleAfterMs?: number): void {
    clearTimeout(this.#stateTimer);
    clearInterval(this.#elapsedTimer);
    if (state === 'processing') this.#stateTimer = setTimeout(() => this.#giveUp(), PROCESSING_WATCHDOG_MS);
    if (idleAfterMs) this.#stateTimer = setTimeout(() => this.#returnToIdle(), idleAfterMs);
    this.#update({ state, canPaste: false, isOnClipboard: false, ...changes });
  }

  /** The one place that says how a dictation ended. What went wrong is said last, and longer news stays longer. */
  #conclude(
    state: 'done' | 'error',
    news: string,
    leastMs: number,
    changes: Partial<RecorderSnapshot> = {},
  ): void {
    const message = joined(this.#earlierNews, this.#notice, this.#microphoneTrouble, news);
    this.#enter(state, { message, ...changes }, Math.max(leastMs, message.length * READING_MS_PER_CHARACTER));
  }

  #returnToIdle(): void {
    this.#microphoneTrouble = '';
    this.#notice = '';
    this.#earlierNews = '';
    this.#enter('idle', { message: '', elapsed: 0 });
    tell(this.#parts.bridge.pill.setActive(false));
  }

  /** For a dictation of which there is nothing to say. */
  #endQuietly(): void {
    this.#microphoneTrouble = '';
    this.#notice = '';
    if (this.#earlierNews) this.#showError('', { cue: false });
    else this.#returnToIdle();
  }

  #showError(message: string, { cue = true } = {}): void {
    this.#conclude('error', message, ERROR_SHOW_MS);
    if (cue) this.#parts.playCue('error');
  }

  #drop(takes: Iterable<Take>): void {
    for (const take of takes) {
      this.#takes.delete(take);
      take.drop();
    }
    this.#latest = undefined;
  }

  /** Without a list, those before the latest are still written. */
  #abandon(takes: Iterable<Take> = this.#latest ? [this.#latest] : []): void {
    const wasBusy = this.#isBusy;
    const wasUnderWay = wasBusy || this.#latest !== undefined;
    this.#drop(takes);
    if (wasUnderWay && this.#takes.size === 0) tell(this.#reportEnded());
    if (wasBusy) this.#endQuietly();
    else this.#returnToIdle();
  }

  /** The bar has said that it listens, so whoever speaks has to know that nobody heard them. */
  #giveUpMicrophone(): void {
    this.dispose();
    this.#showError(this.#parts.translate(NO_MICROPHONE));
    tell(this.#reportEnded());
  }

  #giveUp(): void {
    console.error(
      `[dictation] nothing came back within ${PROCESSING_WATCHDOG_MS}ms — releasing the bar so the hotkey works again`,
    );
    this.#takes.clear();
    this.#latest = undefined;
    this.#showError(this.#parts.translate(NOTHING_CAME_BACK), { cue: false });
    tell(this.#reportEnded());
  }

  #finish(): void {
    this.#finalHadText = false;
    this.#latest?.recording.stop();
    // A key that is pressed from now on begins the next one.
    tell(this.#parts.bridge.recording.finished(this.#latest?.request));
    this.#enter('processing', { message: this.#earlierNews });
  }

  /** An empty text when nothing is wrong any more. */
  #noteMicrophone(trouble: string): void {
    this.#microphoneTrouble = trouble && this.#parts.translate(trouble);
    this.#update({ message: this.#microphoneTrouble || this.#earlierNews });
    if (trouble) this.#parts.playCue('error');
  }

  /** A click may have begun the recording just before, and the main process not have heard of it. Then it is this one. */
  #startFor(purpose: DictationPurpose = 'type', handsFree = false): void {
    if (!this.#isRecording || !this.#latest) return this.start(handsFree, purpose);
    this.#latest.request = this.#request;
    this.#update({ purpose, state: handsFree ? 'handsfree' : this.#snapshot.state });
  }

  /** Told beside the clock, and again at the end. That words were typed can be seen. */
  #takeEarlierNews(message: BarMessage): void {
    if (message.kind === 'notice') this.#tellOfEarlier(message.text);
    if (message.kind === 'final') this.#tellOfEarlier(message.done ?? '');
    if (message.kind === 'status' && message.status.phase !== 'working')
      this.#tellOfEarlier(message.status.text);
  }

  #tellOfEarlier(news: Sayable): void {
    if (!news) return;
    // Beside the clock there is room for the latest only.
    const message = this.#parts.translate(news);
    this.#earlierNews = joined(this.#earlierNews, message);
    this.#update({ message });
  }

  #showNews(message: BarMessage): void {
    if (message.kind === 'finalizing') this.#showWriting();
    if (message.kind === 'final')
      this.#showFinal(message.text.trim(), message.done && this.#parts.translate(message.done));
    if (message.kind === 'status') this.#showStatus(message.status);
    if (message.kind === 'insert-result') this.#showDelivery(message.result);
    if (message.kind === 'notice' && message.text) this.#takeNotice(this.#parts.translate(message.text));
  }

  #showWriting(): void {
    // The one before has only just ended, and what was said of it has hardly been read.
    if (!this.#isBusy && this.#snapshot.message) {
      this.#earlierNews = this.#snapshot.message;
      this.#notice = '';
      this.#microphoneTrouble = '';
    }
    this.#enter('processing', this.#isBusy ? {} : { purpose: 'type' });
  }

  #takeNotice(notice: string): void {
    this.#notice = joined(this.#notice, notice);
    // The words that it is about may still come.
    if (this.#latest && this.#snapshot.state === 'processing') this.#update({ message: notice });
    else if (this.#finalHadText) this.#conclude('done', '', NOTICE_SHOW_MS);
    else this.#showError('');
  }

  #showFinal(text: string, done = ''): void {
    this.#finalHadText = text !== '' || done !== '';
    if (!this.#finalHadText && this.#notice) return this.#showError('');
    const words = text ? text.split(/\s+/).length : 0;
    const hasNews = done || this.#earlierNews || this.#notice || this.#microphoneTrouble;
    // What was dictated to be typed turned out to be a command.
    const { purpose } = this.#snapshot;
    const isTyped = text !== '' || purpose !== 'type';
    this.#conclude('done', done, hasNews ? NOTICE_SHOW_MS : DONE_SHOW_MS, {
      words,
      purpose: isTyped ? purpose : null,
    });
    this.#parts.playCue('done');
  }

  #showStatus({ text, phase }: BarStatus): void {
    if (!text) return;
    const message = this.#parts.translate(text);
    this.#update({ purpose: null });
    if (phase === 'working') this.#enter('processing', { message });
    else if (phase === 'failed') this.#showError(message);
    else this.#conclude('done', message, ERROR_SHOW_MS);
  }

  #showDelivery(result: DeliveryResult): void {
    if (result.reason === 'empty') return;
    if (result.offerPaste) {
      const message = this.#parts.translate(result.method === 'held' ? NO_TEXT_BOX : DID_NOT_LAND);
      this.#conclude('done', message, DONE_LONG_SHOW_MS, {
        canPaste: true,
        isOnClipboard: result.clipboardOnly,
      });
    } else if (!result.ok && !result.clipboardOnly && result.error) {
      // The clipboard has nothing either.
      this.#showError(this.#parts.translate(result.error), { cue: false });
    } else if (needsClipboardNotice(result)) {
      console.warn('[pill] not typed — on the clipboard:', JSON.stringify(result));
      const message = this.#parts.translate(ON_THE_CLIPBOARD);
      this.#conclude('done', message, NOTICE_SHOW_MS, { isOnClipboard: true });
    } else {
      this.#update({ canPaste: false });
    }
  }

  async #record(take: Take): Promise<void> {
    const isUnderWay = () => this.#takes.has(take);
    const isRecorded = () => this.#latest === take && this.#isRecording;
    try {
      const outcome = await take.recording.run({
        onRunning: () => {
          take.hears = true;
          void take.turn.then(() => {
            if (isUnderWay()) tell(this.#parts.bridge.recording.setActive(true, take.request));
          });
        },
        onLost: () => {
          if (!isRecorded()) return;
          // What was said until then is typed.
          this.#finish();
          this.#noteMicrophone(MICROPHONE_LOST);
        },
        onMuted: (muted) => {
          if (isRecorded()) this.#noteMicrophone(muted ? MICROPHONE_MUTED : '');
        },
      });
      await take.turn;
      if (isUnderWay()) await this.#settle(take, outcome);
    } catch (error) {
      const reason = isAbortError(error) ? '' : asString(asRecord(error).message) || DICTATION_FAILED;
      if (isUnderWay()) this.#endWithoutWords(take, this.#parts.translate(reason));
    }
    if (!isUnderWay()) return;
    take.letNextPass();
    this.#takes.delete(take);
    if (this.#latest === take) this.#latest = undefined;
    if (this.#takes.size === 0) tell(this.#reportEnded());
  }

  #endWithoutWords(take: Take, reason = ''): void {
    if (this.#latest && this.#latest !== take) this.#tellOfEarlier(reason);
    else if (reason) this.#showError(reason);
    else this.#endQuietly();
  }

  async #settle(take: Take, outcome: RecordingOutcome): Promise<void> {
    const end = (reason: Sayable) => this.#endWithoutWords(take, this.#parts.translate(reason));
    const trouble = this.#latest === take ? this.#microphoneTrouble : '';
    switch (outcome.kind) {
      case 'speech':
        await this.#sendFinal(take, outcome.final, outcome.whole);
        // No words came after it.
        if (this.#latest === take && this.#snapshot.state === 'processing' && this.#notice)
          this.#showError('');
        return;
      case 'no-microphone':
        return end(NO_MICROPHONE);
      case 'no-audio':
        return end(trouble || NOTHING_CAPTURED);
      case 'silence':
        if (trouble || !outcome.deadMicrophone) return end(trouble);
        return end(
          said(
            "No sound came from “{microphone}”. Check it, or choose another in your computer's sound settings.",
            {
              microphone: outcome.deadMicrophone,
            },
          ),
        );
      default:
        return end('');
    }
  }

  async #sendFinal(
    take: Take,
    { audio, samples, session }: FinalRecording,
    whole: KeptRecording,
  ): Promise<void> {
    // Does something only when the recorder stopped by itself.
    if (this.#latest === take) this.stop();
    this.#kept = whole;
    this.#update({ canRedictate: true });
    const { id, finalIndex, hardCut } = session ?? {};
    const written = this.#parts.bridge.recording.stop(
      audio,
      whole.mimeType,
      whole.durationMs,
      undefined,
      id,
      finalIndex,
      hardCut,
      undefined,
      samples,
    );
    take.handedIn();
    await written;
  }

  /** The main process then puts the bar away, so a bar that hides at rest asks to stay while it has something to say. */
  async #reportEnded(): Promise<void> {
    const { recording, pill } = this.#parts.bridge;
    await recording.setActive(false, this.#request);
    if (this.#snapshot.message && !this.#parts.showsAtRest()) await pill.setActive(true);
  }

  async #pasteHeld(): Promise<void> {
    const { ok, clipboardOnly } = await this.#parts.bridge.recording.pasteHeld();
    if (this.#snapshot.state !== 'done') return;
    if (ok && !clipboardOnly) this.#returnToIdle();
    else this.#update({ canPaste: false });
  }

  async #redictate(code: string): Promise<void> {
    const kept = this.#kept;
    if (!kept || this.#isBusy) return;
    const { recording, settings } = this.#parts.bridge;
    this.#finalHadText = false;
    this.#enter('processing', {
      purpose: 'type',
      message: this.#parts.translate(
        said('Transcribing that again as {language}…', { language: said(languageName(code)) }),
      ),
    });
    try {
      const audio = await kept.audio();
      const samples = await this.#parts.samplesFor(audio);
      if (this.#snapshot.state !== 'processing') return;
      await recording.stop(
        audio,
        kept.mimeType,
        kept.durationMs,
        undefined,
        undefined,
        undefined,
        undefined,
        code,
        samples,
      );
      tell(settings.noteLanguageCorrection(code));
    } catch (error) {
      console.warn('[dictation] could not re-transcribe in', code, error);
      if (!this.#isRecording) this.#showError(this.#parts.translate(NOT_AGAIN), { cue: false });
    }
  }
}
