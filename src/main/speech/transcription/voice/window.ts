// How much sound the voice model takes at a time: mono, 16 kHz.
export const VOICE_WINDOW_SAMPLES = 512;
