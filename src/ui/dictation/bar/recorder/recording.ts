// What the bar's states need of one dictation's recording, apart from how it is made.
import type { Settings } from '../../../../shared/settings/settings.ts';
import type { MicrophoneEvents } from '../../../kit/sound/microphone.ts';

export type RecorderSettings = Pick<
  Settings,
  'chunkedDictation' | 'chunkSeconds' | 'transcription' | 'showBarAlways'
>;

export const SETTINGS_UNTIL_READ: RecorderSettings = {
  chunkedDictation: true,
  chunkSeconds: 10,
  transcription: 'auto',
  showBarAlways: true,
};

/** All of a dictation, kept so that it can be transcribed again. */
export interface KeptRecording {
  mimeType: string;
  durationMs: number;
  audio(): Promise<Uint8Array>;
}

export interface FinalRecording {
  /** The final piece, or nothing when that needs no transcription of its own. */
  audio: Uint8Array;
  samples?: Float32Array;
  /** Absent when pieces are off. */
  session?: { id: string; finalIndex: number; hardCut: boolean };
}

export type RecordingOutcome =
  | { kind: 'no-microphone' | 'no-audio' | 'dropped' }
  /** `deadMicrophone` gave no sound at all, not even that of a quiet room. */
  | { kind: 'silence'; deadMicrophone?: string }
  | { kind: 'speech'; final: FinalRecording; whole: KeptRecording };

export interface RecordingEvents extends Required<MicrophoneEvents> {
  /** Once, when the recorder runs. */
  onRunning(): void;
}

export interface Recording {
  /** Settles when the microphone has been released. */
  run(events: RecordingEvents): Promise<RecordingOutcome>;
  /** For the wave, from 0 to 1. */
  level(): number;
  stop(): void;
  drop(): void;
}
