// What is handed to transcription, and what comes back.
import type { AppContext } from '../../../shared/data/transcript.ts';
import type { FormatMode } from '../../../shared/text/format-mode.ts';
import type { Phrase } from './offline/worker/protocol.ts';

/** The part of a clip that the clean-up reads. Transcription passes it along untouched. */
export interface CleanupContext {
  appContext?: AppContext | 'general' | 'agent' | 'song';
  formatMode?: FormatMode;
  /** The words that asked for the format, when that was done out loud. */
  requestedCue?: string;
  /** Edit the text, not just clean it. */
  polish?: boolean;
  hints?: { terms: string[]; rules: string[] };
  contextInstructions?: string;
  /** The text that precedes this one. */
  continuation?: string;
  /** When whoever asked goes on without the clean-up. */
  neededBy?: number;
}

/** The silence at both ends of a clip, by the recogniser's times. */
export interface QuietEnds {
  startMs: number;
  endMs: number;
}

/** One recording, or one piece of it. */
export interface DictationClip extends CleanupContext {
  /** The encoded recording. */
  audioBuffer: Uint8Array;
  /** "audio/webm" is assumed when empty. */
  mimeType: string;
  /** 0 when unknown. */
  durationMs: number;
  /** Mono, 16 kHz. Without them the recording is decoded when it is to be transcribed on this computer. */
  pcm?: Float32Array;
  /** False when the voice detector heard no speech. */
  heardSpeech?: boolean;
  /** "<dictation id>/<piece>", for the server's metering. */
  meterTag?: string;
  /** Overrides how long the cloud may be silent before this computer starts on the clip too. */
  localStandbyMs?: number;

  forceLanguage?: string;
  habitLanguage?: string;
  /** The language that the dictation had settled on when the clip was made. */
  sessionLanguage?: string;
  /** The language that it has settled on by now. */
  sessionLanguageNow?: () => string | null | undefined;
  /** Told the language heard on a clip that is long enough to settle it. */
  onSessionLanguage?: (code: string) => void;
  /** Told the language of a cloud answer once that is final. */
  onLanguage?: (code: string) => void;
  /** The same for its times, when the provider gives any. */
  onQuietEnds?: (quiet: QuietEnds) => void;

  /** The offline recogniser is only asked whether this was said. Its text is then this, or empty. */
  expected?: Phrase;
  asrPrompt?: string;
  /** The terms in `asrPrompt`. */
  keyterms?: string[];
  /** What the dictation has said so far. */
  runningTranscript?: string;
}

export interface TranscribeResult {
  /** Empty for silence, and for a reading that was thrown away. */
  text: string;
  route: 'cloud' | 'local';
  /** The text came from this computer because the cloud could not be used. */
  degraded: boolean;
  ms: number;
  /** Empty when none was reported. */
  language?: string;
  quiet?: QuietEnds;
}

export interface TranscribeOptions {
  /** The live preview's quick reading: one model, one attempt and a short deadline. */
  live?: boolean;
  /** Sends a short clip again when its first request stays silent. */
  hedge?: boolean;
}
