// Sounds that are in the index without a file.
import { type Features, FEATURES_VERSION } from '../../../src/main/studio/sound/analysis/features.ts';
import { soundId, type SoundEntry } from '../../../src/main/studio/sound/library/entry.ts';
import { expand, wordsOf } from '../../../src/main/studio/sound/words/search-words.ts';
import { parseUcsName } from '../../../src/main/studio/sound/words/ucs.ts';

const USUAL: Features = {
  v: FEATURES_VERSION,
  durationSec: 3,
  sampleRate: 22_050,
  channels: 2,
  lufs: -18,
  lra: 7,
  peakDb: -3,
  peakAtMs: 0,
  attackMs: 0,
  tailMs: 100,
  centroidHz: 2000,
  bands: { sub: -30, low: -12, lowmid: -6, presence: -6, high: -12, air: -20 },
  onsetRate: 3,
  bpm: 0,
  bpmConfidence: 0,
  beatPhaseSec: 0,
  key: null,
  mode: null,
  keyConfidence: 0,
  energy: [-18, -18, -18],
  sections: [],
  stereoCorrelation: 0.9,
  vocalLikelihood: 0.1,
  kind: 'oneshot',
  loopable: false,
};

export function soundFeatures(features: Partial<Features> = {}): Features {
  return { ...USUAL, ...features };
}

export function soundEntry(
  name: string,
  features: Partial<Features> = {},
  more: Partial<SoundEntry> = {},
): SoundEntry {
  const path = `/sounds/${name}`;
  const { category } = parseUcsName(name);
  return {
    id: soundId(path),
    path,
    name,
    root: '/sounds',
    bytes: 1,
    mtimeMs: 1,
    words: expand(wordsOf(`${name} ${category ?? ''}`)),
    ucs: category,
    description: null,
    taggedBpm: null,
    taggedKey: null,
    features: soundFeatures(features),
    ...more,
  };
}
