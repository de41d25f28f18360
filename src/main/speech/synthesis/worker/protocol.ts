// What the voice process is asked. Unasked, it tells the progress of a download, and what it had to do without.
import type { Engine } from '../../../../shared/speech/voices.ts';
import type { HubAccess } from '../../transcription/offline/worker/hub-access.ts';

export interface LoadRequest {
  cacheDir: string;
  modelId: string;
  /** Where missing files are fetched from. Without it, the network is never touched. */
  hub?: HubAccess;
}

export interface PiperFiles {
  model: string;
  config: string;
  /** The model that fills in Arabic vowel marks. */
  diacritiser?: string;
}

export interface SpeakRequest {
  text: string;
  engine: Exclude<Engine, 'windows'>;
  /** A Kokoro voice. */
  voice: string;
  speed: number;
  /** The text's main language. Words of another are pronounced as in theirs. */
  language: string;
  files?: PiperFiles;
}

export interface VoiceClip {
  /** A WAV file in Base64: mono, 16 bits. */
  wav: string;
  seconds: number;
}

export interface DownloadEvent {
  status: string;
  /** In percent. */
  progress?: number;
  loaded?: number;
  total?: number;
}

export type VoiceNotice = { download: DownloadEvent } | { warning: string };

export interface VoiceApi {
  load(request: LoadRequest): Promise<{ ms: number; threads: number }>;
  /** Pauses, or resumes, what a load is fetching. */
  hold(held: boolean): void;
  speak(request: SpeakRequest): Promise<VoiceClip>;
}
