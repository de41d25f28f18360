// The levels of a mix: of music under a voice, and what each platform plays.

export const MUSIC_RULES = {
  bedUnderVoiceDb: -20,
  /** Without a voice. */
  bedAloneDb: -8,
  /** A sound that is louder than this from 1 to 4 kHz hides words. */
  presenceMaxUnderSpeechDb: -4,
  fadeOutSec: [1.5, 4],
} as const;

/** How many cues an edit bears. */
export const DENSITY = { maxPer10s: 4, minGapMs: 350 } as const;

export interface DeliveryTarget {
  label: string;
  lufs: number;
  peakDb: number;
  source: string;
}

const TARGETS = {
  youtube: {
    label: 'YouTube',
    lufs: -14,
    peakDb: -1,
    source: 'YouTube normalises playback to about −14 LUFS',
  },
  tiktok: {
    label: 'TikTok, Reels, Shorts',
    lufs: -14,
    peakDb: -1,
    source: 'Mobile platforms play around −14 LUFS; louder is turned down',
  },
  spotify: {
    label: 'Spotify',
    lufs: -14,
    peakDb: -1,
    source: "Spotify's loudness normalisation reference, −14 LUFS, −1 dBTP",
  },
  apple: { label: 'Apple Music', lufs: -16, peakDb: -1, source: 'Apple Sound Check, about −16 LUFS' },
  podcast: {
    label: 'Podcast',
    lufs: -16,
    peakDb: -1,
    source: 'Common podcast delivery: −16 LUFS stereo (−19 mono), −1 dBTP',
  },
  'broadcast-eu': { label: 'TV (Europe)', lufs: -23, peakDb: -1, source: 'EBU R 128: −23 LUFS, −1 dBTP' },
  'broadcast-us': { label: 'TV (US)', lufs: -24, peakDb: -2, source: 'ATSC A/85: −24 LKFS, −2 dBTP' },
  cinema: {
    label: 'Film / streaming drama',
    lufs: -27,
    peakDb: -2,
    source: 'Netflix-style dialogue-gated −27 LKFS ±2, −2 dBTP',
  },
};

export type DeliveryKey = keyof typeof TARGETS;

export const DELIVERY: Readonly<Record<DeliveryKey, DeliveryTarget>> = TARGETS;

export function isDeliveryKey(value: string): value is DeliveryKey {
  return Object.hasOwn(DELIVERY, value);
}

export const PRODUCER_RULES = {
  premasterPeakDb: -6,
  /** Below it, parts of a stereo sound cancel in mono. */
  monoRiskCorrelation: 0.2,
  why: {
    mono: 'Below +0.2 correlation, parts of it cancel on a phone speaker or in mono.',
    headroom: 'Leave about 6 dB of headroom before mastering.',
  },
} as const;
