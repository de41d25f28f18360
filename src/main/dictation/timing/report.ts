// Medians and 95th percentiles over the kept timing records.
import { kilobytes } from '../../../shared/text/file-size.ts';
import { FELT_STAGES, keptTimings, type Stage, type TimingRecord } from './records.ts';

const STAGES: readonly Stage[] = ['speech', ...FELT_STAGES];

/** By the length of the speech. */
const BUCKETS = [
  { name: 'short (<10s)', fromMs: 0, belowMs: 10_000 },
  { name: 'medium (10-30s)', fromMs: 10_000, belowMs: 30_000 },
  { name: 'long (30s+)', fromMs: 30_000, belowMs: Infinity },
];

interface Spread {
  samples: number;
  p50: number;
  p95: number;
}

interface TimingReport {
  samples: number;
  felt: Spread;
  stages: Record<string, Spread>;
  bytes: Spread;
  buckets: Record<string, Spread>;
}

function spreadOf(values: readonly number[]): Spread {
  const sorted = values.toSorted((first, second) => first - second);
  const percentile = (rank: number) => sorted[Math.ceil((rank / 100) * sorted.length) - 1] ?? 0;
  return { samples: sorted.length, p50: percentile(50), p95: percentile(95) };
}

function withSamples(rows: [name: string, spread: Spread][]): Record<string, Spread> {
  return Object.fromEntries(rows.filter(([, { samples }]) => samples > 0));
}

function timingReport(records: readonly TimingRecord[]): TimingReport {
  const felt = (some: readonly TimingRecord[]) => spreadOf(some.map(({ feltMs }) => feltMs));
  return {
    samples: records.length,
    felt: felt(records),
    stages: withSamples(
      STAGES.map((stage) => [stage, spreadOf(records.flatMap(({ stages }) => stages[stage] ?? []))]),
    ),
    bytes: spreadOf(records.map(({ bytes }) => bytes)),
    buckets: withSamples(
      BUCKETS.map(({ name, fromMs, belowMs }) => [
        name,
        felt(records.filter(({ stages: { speech = 0 } }) => speech >= fromMs && speech < belowMs)),
      ]),
    ),
  };
}

const msColumn = (ms: number) => `${ms}ms`.padEnd(8);

export function formatTimingReport(): string {
  const records = keptTimings();
  if (records.length === 0) return '[timing] nothing measured yet — dictate a few times first.';
  const { samples, felt, stages, bytes, buckets } = timingReport(records);
  return [
    `Release to text, across ${samples} dictation(s)`,
    `  p50 ${felt.p50}ms   p95 ${felt.p95}ms`,
    '',
    '  stage        p50      p95      n',
    ...Object.entries(stages).map(
      ([name, row]) => `  ${name.padEnd(11)} ${msColumn(row.p50)} ${msColumn(row.p95)} ${row.samples}`,
    ),
    '',
    '  by length    n     p50      p95',
    ...Object.entries(buckets).map(
      ([name, row]) =>
        `  ${name.padEnd(16)} ${String(row.samples).padEnd(5)} ${msColumn(row.p50)} ${row.p95}ms`,
    ),
    '',
    `  audio sent   p50 ${kilobytes(bytes.p50)}   p95 ${kilobytes(bytes.p95)}`,
  ].join('\n');
}
