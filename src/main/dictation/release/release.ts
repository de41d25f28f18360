// One recording on its way to becoming text: everything that the steps of the pipeline read and change.
import { setImmediate } from 'node:timers/promises';
import type { AppWindow } from '../../../platform/windows.ts';
import { newId } from '../../../shared/basics/ids.ts';
import type { Pushes } from '../../../shared/bridge/contract.ts';
import type { AppData } from '../../../shared/data/app-data.ts';
import type { TranscriptEntry, TranscriptFix } from '../../../shared/data/transcript.ts';
import type { DeliveryOrigin, DeliveryResult, DeliveryTarget } from '../../../shared/focus/delivery.ts';
import type { FocusContext } from '../../../shared/focus/focus-context.ts';
import { type Sayable } from '../../../shared/language/said.ts';
import type { Settings } from '../../../shared/settings/settings.ts';
import type { FormatMode } from '../../../shared/text/format-mode.ts';
import { splitWords } from '../../../shared/text/strings.ts';
import type { ChunkResult } from '../../speech/cleanup/pieces/finish.ts';
import { type ResolvedStyle, resolveStyle } from '../../speech/cleanup/prompt/style.ts';
import { push } from '../../core/bridge/push.ts';
import { logger } from '../../core/log/logger.ts';
import { pacer } from '../../core/process/pacer.ts';
import { readData } from '../../core/store/data/data-file.ts';
import { upsertTranscript } from '../../core/store/data/history.ts';
import { mainWindow } from '../../core/windows/main-window.ts';
import type { NoteKind } from '../../shell/hotkeys/slots.ts';
import type { CaseMode } from '../../language/text/cues/casing.ts';
import { analyseIntent, type LiteralIntent } from '../../language/text/literals/intent.ts';
import type { DictationClip, TranscribeResult } from '../../speech/transcription/clip.ts';
import { formatNote } from '../branches/format-note.ts';
import { writeSpokenFormatting } from '../cleanup/local-passes.ts';
import type {
  BranchEnd,
  DeferredAction,
  EntryFields,
  SpokenDictation,
} from '../branches/spoken-dictation.ts';
import { cleanupHints } from '../dictionary/hints.ts';
import { dictationSettings } from '../../speech/transcription/language/language-pin.ts';
import { pinnedLanguage } from '../language/languages.ts';
import type { KeptIn } from '../pending/save.ts';
import type { DictationRequest } from '../session/state.ts';
import { releaseMedia } from '../session/surroundings.ts';
import type { Recording } from './recording.ts';

const intentLog = logger('intent');
const historyLog = logger('history');

/** A step that answers ends the release. */
export type Step = (release: Release) => BranchEnd | void | Promise<BranchEnd | void>;

export class Release implements SpokenDictation {
  readonly releasedAt = Date.now();
  readonly id = `t${this.releasedAt.toString(36)}`;
  /** Names the dictation's draft. */
  readonly sessionId: string;
  /** Names the draft of a release that failed unexpectedly. */
  readonly rescueId = `rescue-${this.id}`;
  readonly recording: Recording;
  readonly request: DictationRequest;
  readonly signal: AbortSignal;
  /** Settles once the dictations before this one are written. None when there are none. */
  turn: Promise<void> | undefined;
  /** Awaited between two passes over the text: of a long one, all together would hold the event loop. */
  readonly pace = pacer(setImmediate);
  readonly settings: Settings;
  readonly pinnedLanguage: string | null;
  readonly data: Pick<AppData, 'transcripts' | 'dictionary' | 'snippets'> = { ...readData() };
  readonly #bar: AppWindow | undefined;

  focus: FocusContext | null = null;
  target: DeliveryTarget | null = null;
  origin: DeliveryOrigin | undefined;
  style: ResolvedStyle;
  selection = '';
  clip: DictationClip;

  route: TranscribeResult['route'] | undefined;
  language: string | undefined;
  quiet: TranscribeResult['quiet'];
  /** What was cleaned and checked while the user spoke. */
  early: Pick<ChunkResult, 'cleaned' | 'checked'> = { cleaned: null, checked: null };
  savedForLater: KeptIn | undefined;
  /** Why none of its pieces came back. */
  failure: unknown;
  /** Shown after the final text. */
  lateNotice: Sayable = '';

  /** As the recogniser gave it. */
  recognised = '';
  text = '';
  intent: LiteralIntent = { text: '', verbatim: false, kind: 'prose', literals: [], reason: '' };
  casing: CaseMode | undefined;
  /** What the user's snippets expanded to. */
  snippetTexts: readonly string[] = [];
  deferredAction: DeferredAction | undefined;
  readonly fixes: TranscriptFix[] = [];

  translated = false;
  finalText = '';
  /** Those that were said first and last. They set the text apart from what stands around it, and are no part of it. */
  breaks = { opening: '', closing: '' };
  entry: TranscriptEntry | undefined;
  /** None when there is nothing to say of it. */
  delivery: DeliveryResult | undefined;

  constructor(
    bar: AppWindow | undefined,
    recording: Recording,
    request: DictationRequest,
    signal: AbortSignal,
  ) {
    this.#bar = bar;
    this.recording = recording;
    this.request = request;
    this.signal = signal;
    this.sessionId = recording.chunkSessionId ?? `solo-${this.id}`;
    const { audio, mimeType, durationMs, forceLanguage } = recording;
    this.settings = dictationSettings(forceLanguage);
    this.pinnedLanguage = pinnedLanguage(this.settings);
    this.style = resolveStyle(null, this.settings);
    this.clip = { audioBuffer: audio, mimeType, durationMs, forceLanguage };
  }

  /** A page of the main window recorded it, and writes the words into its own field. */
  get isForPage(): boolean {
    return this.#bar !== undefined && this.#bar === mainWindow();
  }

  get noteKind(): NoteKind | null {
    return this.request.noteKind;
  }

  get isForCode(): boolean {
    return this.request.isForCode;
  }

  /** The window's own, unless a spoken cue asked for another. */
  get formatMode(): FormatMode {
    return this.clip.formatMode ?? this.style.formatMode;
  }

  send<Channel extends keyof Pushes>(channel: Channel, ...payload: Pushes[Channel]['payload']): void {
    push(this.#bar, channel, ...payload);
  }

  showFinal(text: string): void {
    this.send('transcript:final', text);
  }

  showDone(label: Sayable): void {
    this.send('transcript:final', '', label);
  }

  showNotice(sentence: Sayable): void {
    this.send('transcript:notice', sentence);
  }

  showProgress(text: Sayable): void {
    this.send('transcript:status', { text, phase: 'working' });
  }

  /** For a change after the clean-up. */
  correctFinalText(text: string): void {
    if (text === this.finalText) return;
    this.finalText = text;
    this.send('transcript:final-correction', text);
  }

  continueWith(text: string): void {
    this.text = text;
    this.clip.hints = cleanupHints(text, this.settings);
    this.intent = analyseIntent(text, {
      enabled: this.settings.smartFormatting,
      surface: this.focus?.kind,
      singleLineField: this.focus?.singleLine,
      fieldName: this.focus?.fieldName,
    });
    const { kind, verbatim, reason } = this.intent;
    intentLog.info(`${kind}${verbatim ? ' (verbatim)' : ''} — ${reason}`);
  }

  withSpokenFormatting(text: string): string {
    return writeSpokenFormatting(text, this.settings, {
      formatMode: this.formatMode,
      language: this.language,
      dictionary: this.data.dictionary,
      surface: this.focus?.kind,
      isLayoutAskedFor: this.clip.requestedCue !== undefined,
    });
  }

  releaseMedia(): Promise<void> {
    return releaseMedia();
  }

  formatNote(text: string): Promise<string> {
    return formatNote(text, this.settings, this.data.dictionary, this.clip);
  }

  storeEntry(fields: EntryFields, what: string): TranscriptEntry {
    const entry: TranscriptEntry = {
      id: newId('transcript'),
      timestamp: new Date().toISOString(),
      wordCount: splitWords(fields.correctedText).length,
      wpm: 0,
      appContext: this.style.appContext,
      styleUsed: this.style.tone,
      formatMode: this.formatMode,
      surface: this.focus?.kind,
      ...fields,
    };
    return this.saveEntry(entry, what);
  }

  /** A history that cannot be written does not stop the delivery. */
  saveEntry(entry: TranscriptEntry, what: string): TranscriptEntry {
    this.entry = entry;
    try {
      upsertTranscript(entry);
    } catch (error) {
      historyLog.error(`could not ${what}:`, error);
    }
    return entry;
  }
}
