// How long each dictation kept its user waiting, stage by stage. Kept in memory only.
import { sum } from '../../../shared/basics/numbers.ts';
import { kilobytes } from '../../../shared/text/file-size.ts';
import { logger } from '../../core/log/logger.ts';
import { describeConnects, recentConnects } from '../../core/net/connect/ledger.ts';

const log = logger('timing');

const MAX_KEPT = 200;
/** The connection is warmed at the key-down, a little before the speech begins. */
const WARM_UP_LEAD_MS = 1000;

/** What lies between letting go of the key and seeing the text. */
export const FELT_STAGES = ['encode', 'context', 'upload', 'stitch', 'cleanup', 'deliver'] as const;

export type Stage = 'speech' | (typeof FELT_STAGES)[number];

interface TimingNotes {
  words: number;
  bytes: number;
  mimeType: string;
  pieces: number;
  correctionMode: string;
  /** A model's name, or what did without one. */
  cleanupBy?: string;
  polish?: true;
}

export interface TimingRecord extends TimingNotes {
  id: string;
  startedAt: number;
  stages: Partial<Record<Stage, number>>;
  feltMs: number;
}

interface OpenRecord extends Pick<TimingRecord, 'startedAt' | 'stages'> {
  markedAt: number;
  notes: TimingNotes;
}

const open = new Map<string, OpenRecord>();
const kept: TimingRecord[] = [];

export function beginTiming(id: string): void {
  const now = Date.now();
  const notes = { words: 0, bytes: 0, mimeType: '', pieces: 0, correctionMode: '' };
  open.set(id, { startedAt: now, markedAt: now, stages: {}, notes });
}

/** The stage took the time since the previous mark. */
export function mark(id: string, stage: Stage): void {
  const record = open.get(id);
  if (!record) return;
  const now = Date.now();
  record.stages[stage] = now - record.markedAt;
  record.markedAt = now;
}

/** For a stage that was measured elsewhere. */
export function recordStage(id: string, stage: Stage, ms: number): void {
  const record = open.get(id);
  if (record && Number.isFinite(ms) && ms >= 0) record.stages[stage] = Math.round(ms);
}

export function noteTiming(id: string, notes: Partial<TimingNotes>): void {
  const record = open.get(id);
  if (record) Object.assign(record.notes, notes);
}

export function abandonTiming(id: string): void {
  open.delete(id);
}

function describe(record: TimingRecord): string {
  const { startedAt, stages, feltMs, words, bytes, pieces, correctionMode, polish, cleanupBy } = record;
  const times = FELT_STAGES.filter((stage) => stage in stages).map((stage) => `${stage} ${stages[stage]}ms`);
  const sizes = [`${words} words`, kilobytes(bytes), ...(pieces > 0 ? [`${pieces} pieces`] : [])];
  const warmedAt = startedAt - (stages.speech ?? 0) - (stages.encode ?? 0) - WARM_UP_LEAD_MS;
  return [
    `${feltMs}ms felt — ${times.join(', ')}`,
    `${sizes.join(', ')}, ${correctionMode}${polish ? ' + polish' : ''}`,
    ...(cleanupBy ? [`${polish ? 'polish' : 'cleanup'} by ${cleanupBy}`] : []),
    describeConnects(recentConnects(warmedAt), startedAt),
  ].join(' · ');
}

/** Closes, keeps and logs the record. Null when none is open. */
export function endTiming(id: string): TimingRecord | null {
  const ended = open.get(id);
  if (!ended) return null;
  open.delete(id);
  const { startedAt, stages, notes } = ended;
  const feltMs = sum(FELT_STAGES.map((stage) => stages[stage] ?? 0));
  const record = { id, startedAt, stages, ...notes, feltMs };
  kept.push(record);
  if (kept.length > MAX_KEPT) kept.shift();
  log.info(describe(record));
  return record;
}

/** Oldest first. */
export function keptTimings(): readonly TimingRecord[] {
  return kept;
}
