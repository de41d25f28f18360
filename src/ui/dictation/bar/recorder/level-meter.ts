// The level that the wave shows, from 0 to 1. It follows the voice's own peaks, so any microphone fills the wave.

const LOWEST_HZ = 80;
const HIGHEST_HZ = 6000;
const PEAK_DECAY = 0.999;
const LEAST_PEAK = 24;
const BOOST = 1.5;
const RISE = 0.5;
const FALL = 0.12;

/** The answer is read once per animation frame. */
export function createLevelMeter(source: AudioNode): () => number {
  const analyser = new AnalyserNode(source.context, { fftSize: 1024, smoothingTimeConstant: 0.6 });
  source.connect(analyser);
  const nyquist = source.context.sampleRate / 2;
  const binOf = (hertz: number) =>
    Math.round((Math.min(hertz, nyquist) / nyquist) * analyser.frequencyBinCount);
  const magnitudes = new Uint8Array(analyser.frequencyBinCount);
  const voiceBand = magnitudes.subarray(binOf(LOWEST_HZ), binOf(HIGHEST_HZ));
  let peak = LEAST_PEAK;
  let level = 0;

  return () => {
    analyser.getByteFrequencyData(magnitudes);
    let total = 0;
    peak = Math.max(peak * PEAK_DECAY, LEAST_PEAK);
    for (const magnitude of voiceBand) {
      total += magnitude;
      peak = Math.max(peak, magnitude);
    }
    const raw = Math.min(1, (total / voiceBand.length / peak) * BOOST);
    level += (raw - level) * (raw > level ? RISE : FALL);
    return level;
  };
}
