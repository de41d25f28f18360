// Reduces decoded sound to a few numbers for every 512 samples. It runs in a measuring page, so that only these numbers
// reach the main process, and travels there as its own source text.

/** Every file is decoded at this rate. */
export const DSP_RATE = 22_050;

/** One value for each hop, unless its comment says otherwise. */
export interface AnalysisFrames {
  sampleRate: number;
  /** Of the file. Only the first two are analysed. */
  channels: number;
  /** In samples. */
  hop: number;
  /** Of what was analysed. */
  durationSec: number;
  rms: number[];
  /** The power after K-weighting, summed over the channels. */
  kms: number[];
  peak: number[];
  /** Six for each hop: the power from 20, 60, 250, 1000, 4000 and 8000 Hz on. */
  bands: number[];
  /** In Hz. */
  centroid: number[];
  flux: number[];
  /** From 250 to 4000 Hz: 1 for noise, towards 0 for tones. */
  flat: number[];
  /** The share of the power that lies where voices do. */
  voice: number[];
  /** Twelve for each hop, from C on. */
  chroma: number[];
  /** One for the whole sound. */
  stereoCorrelation: number;
  /** One for the whole sound. */
  samplePeak: number;
}

/** Refers to nothing outside itself, because its source text is all that the page gets. */
// oxlint-disable-next-line max-lines-per-function
export function analyzePcm(
  channels: readonly Float32Array[],
  sampleRate: number,
  maxSeconds?: number,
): AnalysisFrames {
  const HOP = 512;
  const SIZE = 1024;
  const HALF = SIZE / 2;
  const BAND_EDGES = [20, 60, 250, 1000, 4000, 8000];

  const left = channels[0] ?? new Float32Array(0);
  const right = channels[1];
  const length = Math.min(left.length, Math.floor((maxSeconds || 600) * sampleRate));
  const frameCount = length > SIZE ? Math.floor((length - SIZE) / HOP) + 1 : Math.min(1, length);
  const rounded = (value: number, scale: number) => Math.round(value * scale) / scale;

  // The mono mix, and how the channels agree.
  const mix = new Float32Array(length);
  let samplePeak = 0;
  let [products, leftSquares, rightSquares] = [0, 0, 0];
  for (let i = 0; i < length; i++) {
    const a = left[i] ?? 0;
    const b = right ? (right[i] ?? 0) : a;
    mix[i] = (a + b) / 2;
    products += a * b;
    leftSquares += a * a;
    rightSquares += b * b;
    const loudest = Math.max(Math.abs(a), Math.abs(b));
    if (loudest > samplePeak) samplePeak = loudest;
  }
  const squares = Math.sqrt(leftSquares * rightSquares);
  const stereoCorrelation = right && squares > 0 ? rounded(products / squares, 1000) : 1;

  // K-weighting as in ITU-R BS.1770: a shelf and a high-pass, with coefficients for this sample rate.
  const kms = Array.from({ length: frameCount }, () => 0);
  const hopLength = (frame: number) => Math.min(HOP, length - frame * HOP);
  function addWeighted(samples: Float32Array): void {
    const shelfK = Math.tan((Math.PI * 1681.974450955533) / sampleRate);
    const shelfQ = 0.7071752369554196;
    const high = 10 ** (3.999843853973347 / 20);
    const middle = high ** 0.4996667741545416;
    const shelfA0 = 1 + shelfK / shelfQ + shelfK * shelfK;
    const b0 = (high + (middle * shelfK) / shelfQ + shelfK * shelfK) / shelfA0;
    const b1 = (2 * (shelfK * shelfK - high)) / shelfA0;
    const b2 = (high - (middle * shelfK) / shelfQ + shelfK * shelfK) / shelfA0;
    const a1 = (2 * (shelfK * shelfK - 1)) / shelfA0;
    const a2 = (1 - shelfK / shelfQ + shelfK * shelfK) / shelfA0;
    const passK = Math.tan((Math.PI * 38.13547087602444) / sampleRate);
    const passQ = 0.5003270373238773;
    const passA0 = 1 + passK / passQ + passK * passK;
    const c1 = (2 * (passK * passK - 1)) / passA0;
    const c2 = (1 - passK / passQ + passK * passK) / passA0;

    let [x1, x2, y1, y2, z1, z2] = [0, 0, 0, 0, 0, 0];
    for (let frame = 0; frame < frameCount; frame++) {
      const end = frame * HOP + hopLength(frame);
      let power = 0;
      for (let i = frame * HOP; i < end; i++) {
        const x = samples[i] ?? 0;
        const y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
        const z = Math.fround(y - 2 * y1 + y2 - c1 * z1 - c2 * z2);
        power += z * z;
        x2 = x1;
        x1 = x;
        y2 = y1;
        y1 = y;
        z2 = z1;
        z1 = z;
      }
      kms[frame] = (kms[frame] ?? 0) + power / hopLength(frame);
    }
  }
  addWeighted(left);
  if (right) addWeighted(right);

  // What each transform needs, worked out once.
  const cosines = new Float64Array(HALF);
  const sines = new Float64Array(HALF);
  for (let k = 0; k < HALF; k++) {
    cosines[k] = Math.cos((2 * Math.PI * k) / SIZE);
    sines[k] = Math.sin((2 * Math.PI * k) / SIZE);
  }
  const reversed = new Uint16Array(SIZE);
  const hann = new Float64Array(SIZE);
  for (let t = 0; t < SIZE; t++) {
    reversed[t] = ((reversed[t >> 1] ?? 0) >> 1) | (t & 1 ? HALF : 0);
    hann[t] = 0.5 - 0.5 * Math.cos((2 * Math.PI * t) / (SIZE - 1));
  }
  const frequencies = new Float64Array(HALF + 1);
  const bandOf = new Int8Array(HALF + 1).fill(-1);
  const pitchOf = new Int8Array(HALF + 1).fill(-1);
  for (let bin = 0; bin <= HALF; bin++) {
    const frequency = (bin * sampleRate) / SIZE;
    frequencies[bin] = frequency;
    bandOf[bin] = BAND_EDGES.findLastIndex((edge) => frequency >= edge);
    if (frequency < 65 || frequency > 4000) continue;
    pitchOf[bin] = (Math.round(12 * Math.log2(frequency / 440) + 69) + 120) % 12;
  }

  const re = new Float64Array(SIZE);
  const im = new Float64Array(SIZE);
  function transform(start: number): void {
    for (let t = 0; t < SIZE; t++)
      re[reversed[t] ?? 0] = start + t < length ? (mix[start + t] ?? 0) * (hann[t] ?? 0) : 0;
    im.fill(0);
    for (let span = 1; span < SIZE; span *= 2) {
      const stride = HALF / span;
      for (let block = 0; block < SIZE; block += 2 * span) {
        for (let k = 0; k < span; k++) {
          const low = block + k;
          const high = low + span;
          const cosine = cosines[k * stride] ?? 0;
          const sine = sines[k * stride] ?? 0;
          const highRe = re[high] ?? 0;
          const highIm = im[high] ?? 0;
          const turnedRe = highRe * cosine + highIm * sine;
          const turnedIm = highIm * cosine - highRe * sine;
          const lowRe = re[low] ?? 0;
          const lowIm = im[low] ?? 0;
          re[high] = lowRe - turnedRe;
          im[high] = lowIm - turnedIm;
          re[low] = lowRe + turnedRe;
          im[low] = lowIm + turnedIm;
        }
      }
    }
  }

  const rms: number[] = [];
  const peak: number[] = [];
  const bands: number[] = [];
  const centroid: number[] = [];
  const flux: number[] = [];
  const flat: number[] = [];
  const voice: number[] = [];
  const chroma: number[] = [];
  const before = new Float64Array(HALF + 1);
  const bandPowers = new Float64Array(BAND_EDGES.length);
  const pitches = new Float64Array(12);

  for (let frame = 0; frame < frameCount; frame++) {
    const start = frame * HOP;
    const end = start + hopLength(frame);
    let [energy, loudest] = [0, 0];
    for (let i = start; i < end; i++) {
      const sample = Math.abs(mix[i] ?? 0);
      energy += sample * sample;
      if (sample > loudest) loudest = sample;
    }
    rms.push(rounded(Math.sqrt(energy / (end - start)), 1e4));
    peak.push(rounded(loudest, 1e4));

    transform(start);
    bandPowers.fill(0);
    pitches.fill(0);
    let [total, weighted, voiced, rise] = [0, 0, 0, 0];
    let [logSum, flatSum, flatBins] = [0, 0, 0];
    for (let bin = 1; bin <= HALF; bin++) {
      const real = re[bin] ?? 0;
      const imaginary = im[bin] ?? 0;
      const power = real * real + imaginary * imaginary;
      const magnitude = Math.sqrt(power);
      const frequency = frequencies[bin] ?? 0;
      total += power;
      weighted += power * frequency;
      if (frequency >= 300 && frequency <= 3400) voiced += power;
      const band = bandOf[bin] ?? -1;
      if (band >= 0) bandPowers[band] = (bandPowers[band] ?? 0) + power;
      const pitch = pitchOf[bin] ?? -1;
      if (pitch >= 0) pitches[pitch] = (pitches[pitch] ?? 0) + magnitude;
      if (frequency >= 250 && frequency <= 4000) {
        logSum += Math.log(power + 1e-12);
        flatSum += power;
        flatBins++;
      }
      const level = Math.log(1 + 1000 * magnitude);
      const change = level - (before[bin] ?? 0);
      if (change > 0) rise += change;
      before[bin] = level;
    }
    for (const power of bandPowers) bands.push(rounded(power, 1e6));
    for (const magnitude of pitches) chroma.push(rounded(magnitude, 100));
    centroid.push(total > 0 ? Math.round(weighted / total) : 0);
    flux.push(frame > 0 ? rounded(rise, 10) : 0);
    flat.push(flatSum > 0 ? rounded(Math.exp(logSum / flatBins) / (flatSum / flatBins), 1000) : 1);
    voice.push(total > 0 ? rounded(voiced / total, 1000) : 0);
  }

  return {
    sampleRate,
    channels: right ? 2 : 1,
    hop: HOP,
    durationSec: length / sampleRate,
    rms,
    kms,
    peak,
    bands,
    centroid,
    flux,
    flat,
    voice,
    chroma,
    stereoCorrelation,
    samplePeak,
  };
}
