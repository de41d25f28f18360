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
import type { BarStatus } from '../../../../shared/panels/bar.ts';
import { phrase } from '../../../kit/language/phrase.ts';
import type { BarMessage } from './bar-messages.ts';
import { AT_REST, isRecording, type RecorderSnapshot, type RecorderState } from './recorder-state.ts';
import type { FinalRecording, KeptRecording, Recording, RecordingOutcome } from '../recorder/recording.ts';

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
  /** The dictation under way, until the main process has answered it or it is dropped. */
  #recording: Recording | undefined;
  /** Its microphone is open, and what is said is kept. */
  #hears = false;
  #kept: KeptRecording | undefined;
  /** What is wrong with the microphone of the latest dictation. */
  #microphoneTrouble = '';
  /** What else the user has to know of it. Both are told when they come up, and again at the end. */
  #notice = '';
  /** A key that was pressed while the bar was busy must not stop anything when it is released. */
  #ignoresNextStop = false;
  #finalHadText = false;
  /** The main process has the last recording, and writes it without the bar's help. */
  #isHandedIn = false;
  /** Begins the next dictation, which was asked for just before that. */
  #startNext: (() => void) | undefined;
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
  readonly level = (): number => (this.#isRecording ? (this.#recording?.level() ?? 0) : 0);

  /** Also while the last words are being written. */
  readonly start = (handsFree = false, isNote = false): void => {
    if (this.#isRecording) return;
    if (this.#isHandingIn) {
      this.#startNext = () => this.start(handsFree, isNote);
      return;
    }
    this.#isHandedIn = false;
    this.#startNext = undefined;
    const recording = this.#parts.newRecording();
    this.#recording = recording;
    this.#hears = false;
    this.#ignoresNextStop = false;
    this.#microphoneTrouble = '';
    this.#notice = '';
    void this.#record(recording);
    tell(this.#parts.bridge.pill.setActive(true));
    this.#enter(handsFree ? 'handsfree' : 'listening', {
      message: '',
      isNote,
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
        return this.#pushStart(message.purpose === 'note');
      case 'push-stop':
        return this.#pushStop();
      case 'hf-start':
        return this.start(true);
      case 'hf-upgrade':
        return this.#update(this.#snapshot.state === 'listening' ? { state: 'handsfree' } : {});
      case 'hf-stop':
        this.#startNext = undefined;
        return this.stop();
      case 'hf-warning':
        return this.#update({ message: this.#parts.translate(message.text) });
      case 'cancel':
        // It is for the next dictation, and the last one is still to be handed in.
        if (this.#startNext) return void (this.#startNext = undefined);
        return this.#isRecording ? this.#abandon() : this.cancel();
      case 'reset':
        return this.#recording && !this.#hears ? this.#giveUpMicrophone() : this.#abandon();
      case 'language':
        return this.#update({ heardLanguage: asString(message.text) });
      default:
        // News of an earlier dictation must not end the one being recorded, whose stop would then go unheard.
        if (!this.#isRecording && !this.#isHandingIn) this.#showNews(message);
    }
  };

  dispose(): void {
    clearTimeout(this.#stateTimer);
    clearInterval(this.#elapsedTimer);
    this.#recording?.drop();
    this.#recording = undefined;
    this.#startNext = undefined;
  }

  get #isRecording(): boolean {
    return isRecording(this.#snapshot.state);
  }

  /** The recording has ended, and the main process has yet to get it. */
  get #isHandingIn(): boolean {
    return this.#snapshot.state === 'processing' && this.#recording !== undefined && !this.#isHandedIn;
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
    const message = joined(this.#notice, this.#microphoneTrouble, news);
    this.#enter(state, { message, ...changes }, Math.max(leastMs, message.length * READING_MS_PER_CHARACTER));
  }

  #returnToIdle(): void {
    this.#ignoresNextStop = false;
    this.#microphoneTrouble = '';
    this.#notice = '';
    this.#enter('idle', { message: '', elapsed: 0 });
    tell(this.#parts.bridge.pill.setActive(false));
  }

  #showError(message: string, { cue = true } = {}): void {
    this.#conclude('error', message, ERROR_SHOW_MS);
    if (cue) this.#parts.playCue('error');
  }

  #abandon(): void {
    const wasUnderWay = this.#isBusy || this.#recording !== undefined;
    this.dispose();
    if (wasUnderWay) tell(this.#parts.bridge.recording.setActive(false, this.#request));
    this.#returnToIdle();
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
    this.#showError(this.#parts.translate(NOTHING_CAME_BACK), { cue: false });
    tell(this.#reportEnded());
  }

  #finish(): void {
    this.#finalHadText = false;
    this.#recording?.stop();
    this.#enter('processing', { message: '' });
  }

  /** An empty text when nothing is wrong any more. */
  #noteMicrophone(trouble: string): void {
    this.#microphoneTrouble = trouble && this.#parts.translate(trouble);
    this.#update({ message: this.#microphoneTrouble });
    if (trouble) this.#parts.playCue('error');
  }

  #pushStart(isNote: boolean): void {
    if (!this.#isRecording) return this.start(false, isNote);
    console.info(`[pill] ignoring push-start — already in state "${this.#snapshot.state}"`);
    this.#ignoresNextStop = true;
  }

  #pushStop(): void {
    this.#startNext = undefined;
    if (!this.#ignoresNextStop) return this.stop();
    console.info('[pill] ignoring push-stop (was ignored on push-start)');
    this.#ignoresNextStop = false;
  }

  #showNews(message: BarMessage): void {
    if (message.kind === 'finalizing') this.#enter('processing');
    if (message.kind === 'final')
      this.#showFinal(message.text.trim(), message.done && this.#parts.translate(message.done));
    if (message.kind === 'status') this.#showStatus(message.status);
    if (message.kind === 'insert-result') this.#showDelivery(message.result);
    if (message.kind === 'notice' && message.text) this.#takeNotice(this.#parts.translate(message.text));
  }

  #takeNotice(notice: string): void {
    this.#notice = joined(this.#notice, notice);
    // The words that it is about may still come.
    if (this.#recording && this.#snapshot.state === 'processing') this.#update({ message: notice });
    else if (this.#finalHadText) this.#conclude('done', '', NOTICE_SHOW_MS);
    else this.#showError('');
  }

  #showFinal(text: string, done = ''): void {
    this.#finalHadText = text !== '' || done !== '';
    if (!this.#finalHadText && this.#notice) return this.#showError('');
    const words = text ? text.split(/\s+/).length : 0;
    const hasNews = done || this.#notice || this.#microphoneTrouble;
    this.#conclude('done', done, hasNews ? NOTICE_SHOW_MS : DONE_SHOW_MS, { words });
    this.#parts.playCue('done');
  }

  #showStatus({ text, phase }: BarStatus): void {
    if (!text) return;
    const message = this.#parts.translate(text);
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

  async #record(recording: Recording): Promise<void> {
    const isCurrent = () => this.#recording === recording;
    try {
      const outcome = await recording.run({
        onRunning: () => {
          this.#hears = true;
          tell(this.#parts.bridge.recording.setActive(true));
        },
        onLost: () => {
          if (!isCurrent() || !this.#isRecording) return;
          // What was said until then is typed.
          this.#finish();
          this.#noteMicrophone(MICROPHONE_LOST);
        },
        onMuted: (muted) => {
          if (isCurrent() && this.#isRecording) this.#noteMicrophone(muted ? MICROPHONE_MUTED : '');
        },
      });
      if (isCurrent()) await this.#settle(outcome);
      // No words came after it.
      if (isCurrent() && this.#snapshot.state === 'processing' && this.#notice) this.#showError('');
    } catch (error) {
      if (!isCurrent()) return;
      if (isAbortError(error)) this.#returnToIdle();
      else this.#showError(this.#parts.translate(asString(asRecord(error).message) || DICTATION_FAILED));
    }
    if (!isCurrent()) return;
    this.#recording = undefined;
    if (this.#startNext) this.#startNext();
    else tell(this.#reportEnded());
  }

  async #settle(outcome: RecordingOutcome): Promise<void> {
    switch (outcome.kind) {
      case 'speech':
        return this.#sendFinal(outcome.final, outcome.whole);
      case 'no-microphone':
        return this.#showError(this.#parts.translate(NO_MICROPHONE));
      case 'no-audio':
        return this.#showError(this.#microphoneTrouble || this.#parts.translate(NOTHING_CAPTURED));
      case 'silence':
        if (this.#microphoneTrouble) return this.#showError(this.#microphoneTrouble);
        return outcome.deadMicrophone
          ? this.#showError(
              this.#parts.translate(
                said(
                  'No sound came from “{microphone}”. Check it, or choose another microphone in Settings.',
                  { microphone: outcome.deadMicrophone },
                ),
              ),
            )
          : this.#returnToIdle();
      default:
        return this.#returnToIdle();
    }
  }

  async #sendFinal({ audio, samples, session }: FinalRecording, whole: KeptRecording): Promise<void> {
    // Does something only when the recorder stopped by itself.
    this.stop();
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
    this.#isHandedIn = true;
    this.#startNext?.();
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
