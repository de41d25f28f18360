// What transcription asks of a feature above it.
import { Slot } from '../../../shared/basics/slot.ts';

/**
 * Turns an encoded recording into mono samples at 16 kHz, or null when it is none. For microphones whose page sends no
 * samples: only a page can decode.
 */
export const decodeRecording = new Slot<(recording: Uint8Array) => Promise<Float32Array | null>>(
  'decodeRecording',
);
