// Whether a mix is ready for where it goes.
import { tenths } from '../../../../shared/audio/statistics.ts';
import type { Features } from '../analysis/features.ts';
import { MAX_ANALYSE_SEC } from '../measuring/measure-file.ts';
import {
  DELIVERY,
  type DeliveryKey,
  type DeliveryTarget,
  MUSIC_RULES,
  PRODUCER_RULES,
} from '../rules/mixing.ts';

export interface Finding {
  level: 'ok' | 'warn' | 'fix';
  /** A sentence for the user. */
  text: string;
}

export interface DeliveryReport {
  /** How much the level should change. */
  gainDb: number;
  findings: Finding[];
}

const SILENT_LUFS = -69;
/** Where people listen on phones. */
const SWINGS_MATTER: readonly DeliveryKey[] = ['youtube', 'tiktok', 'podcast'];
const WIDEST_RANGE = 15;

function loudnessFindings({ lufs }: Features, up: number, room: number, target: DeliveryTarget): Finding[] {
  const { label, lufs: wanted } = target;
  if (lufs <= SILENT_LUFS) return [{ level: 'fix', text: 'It is silent.' }];
  if (Math.abs(up) <= 1)
    return [{ level: 'ok', text: `Loudness ${lufs} LUFS is on target for ${label} (${wanted} LUFS).` }];
  if (up < 0) {
    const text = `${tenths(-up)} dB louder than ${label}'s target; it will be turned down, and the extra loudness only costs dynamics.`;
    return [{ level: up < -3 ? 'warn' : 'ok', text }];
  }
  const quieter: Finding = {
    level: up > 3 ? 'fix' : 'warn',
    text: `${tenths(up)} dB quieter than ${label} plays (${lufs} vs ${wanted} LUFS).`,
  };
  const limited = `The peaks only allow ${tenths(Math.max(0, room))} dB of that; a limiter is needed for the rest.`;
  return room < up ? [quieter, { level: 'warn', text: limited }] : [quieter];
}

export interface CheckOptions {
  /** It will lie under speech. */
  underVoice?: boolean;
  /** It goes to mastering. */
  premaster?: boolean;
}

function mixFindings(
  features: Features,
  key: DeliveryKey,
  { underVoice, premaster }: CheckOptions,
): Finding[] {
  const { peakDb, channels, stereoCorrelation, bands, vocalLikelihood, lra } = features;
  const { premasterPeakDb, monoRiskCorrelation, why } = PRODUCER_RULES;
  const { label, peakDb: ceiling, source } = DELIVERY[key];
  const rules: readonly (readonly [applies: unknown, level: Finding['level'], text: string])[] = [
    [peakDb > ceiling, 'fix', `Peaks reach ${peakDb} dBFS; ${label} wants ${ceiling} or lower (${source}).`],
    [premaster && peakDb > premasterPeakDb, 'warn', why.headroom],
    [
      channels > 1 && stereoCorrelation < monoRiskCorrelation,
      stereoCorrelation < 0 ? 'fix' : 'warn',
      `${why.mono} (measured ${stereoCorrelation}).`,
    ],
    [
      underVoice && bands.presence > MUSIC_RULES.presenceMaxUnderSpeechDb,
      'warn',
      'Strong in 1–4 kHz, where speech is understood: dip it there or turn it down under the voice.',
    ],
    [
      underVoice && vocalLikelihood > 0.55,
      'warn',
      'It has singing, or a melody in the voice range, which competes with spoken words.',
    ],
    [
      SWINGS_MATTER.includes(key) && lra > WIDEST_RANGE,
      'warn',
      `Its loudness swings ${lra} LU; on phones the quiet parts get lost. Compress a little.`,
    ],
  ];
  return rules.filter(([applies]) => applies).map(([, level, text]) => ({ level, text }));
}

export function checkFeatures(
  features: Features,
  key: DeliveryKey,
  options: CheckOptions = {},
): DeliveryReport {
  const target = DELIVERY[key];
  const up = target.lufs - features.lufs;
  const room = target.peakDb - features.peakDb;
  const findings = [...loudnessFindings(features, up, room, target), ...mixFindings(features, key, options)];
  const isPartial = features.durationSec > MAX_ANALYSE_SEC;
  const minutes = MAX_ANALYSE_SEC / 60;
  if (findings.every(({ level }) => level === 'ok'))
    findings.push({
      level: 'ok',
      text: isPartial ? `Nothing to fix in its first ${minutes} minutes.` : 'Nothing to fix.',
    });
  if (isPartial)
    findings.push({
      level: 'warn',
      text: `Only its first ${minutes} minutes were measured. Check the rest as a file of its own.`,
    });
  return { gainDb: tenths(up <= 0 ? up : Math.min(up, room)), findings };
}
