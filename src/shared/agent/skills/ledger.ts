// How runs that used server skills went, as events from which those skills can be repaired. Private runs give none.
import { asNumber } from '../../basics/records.ts';
import { either, wholeWords } from '../../text/phrases.ts';
import { PRIVATE_TITLE } from './learn-evidence.ts';

export const LEDGER_KINDS = ['ok', 'failed', 'stopped', 'recovered', 'corrected'] as const;
type LedgerKind = (typeof LEDGER_KINDS)[number];

const MAX_PIN_ITEMS = 8;
const MAX_EVENTS = 200;
const PIN_ITEM = /^([a-z0-9][a-z0-9._-]{1,63})@(\d{1,6})$/;

export interface SkillPinItem {
  id: string;
  version: number;
}

export interface LedgerEvent {
  runId: string;
  skills: SkillPinItem[];
  kind: LedgerKind;
  /** The run's end, or the time of the correction. */
  at: number;
}

/** What the ledger reads of a finished run's record. */
export interface LedgerRun {
  id: string;
  task: string;
  startedAt: string | number;
  ms?: number;
  ok?: boolean;
  outcome?: string;
  loopHits?: number;
  /** The server skills that it used: "id@version", with commas between. */
  skillPin?: string | null;
}

export function parseSkillPin(text: string | null | undefined): SkillPinItem[] {
  const items = new Map<string, SkillPinItem>();
  for (const piece of (text ?? '').split(',')) {
    const [, id, version] = PIN_ITEM.exec(piece.trim()) ?? [];
    if (id && !items.has(id)) items.set(id, { id, version: Number(version) });
  }
  return [...items.values()].slice(0, MAX_PIN_ITEMS);
}

export const skillIdsOf = (pin: string | null | undefined): string[] =>
  parseSkillPin(pin).map(({ id }) => id);

const PRIVATE_TASK = [PRIVATE_TITLE, wholeWords('private (?:window|tab)'), /وضع التصفح الخاص|التصفح المتخفي/];

function isPrivateRun(task: string): boolean {
  return PRIVATE_TASK.some((pattern) => pattern.test(task));
}

const HESITATION = String.raw`(?:(?:um+|uh+|hmm+|oh)[,\s]+)?`;
const ARABIC_CORRECTION = either(
  'لا|لأ|لاء|مش كده|مش كدا|مش ده|مش دي|غلط|انت غلطت|إنت غلطت|انا قلت|أنا قلت|قصدي|رجع|ارجع',
);
const CORRECTION_OPENING = either(
  String.raw`no(?:$|[,!?.])|no[,\s]+(?:that|this|it|the|i|you|please)\b`,
  String.raw`(?:nope|not that|not this|wrong|i said|i meant|undo|go back|the other one)\b`,
  "that(?:'s| is) (?:wrong|not)|this is not|this isn't|it's not what|not what i (?:asked|said|meant|wanted)",
  'i asked (?:for|you)|you (?:got|did) it wrong|you (?:sent it to|opened|picked) the wrong',
  String.raw`${ARABIC_CORRECTION}(?:$|[\s,،.!])`,
);
const CORRECTION = new RegExp(`^${HESITATION}${CORRECTION_OPENING}`, 'i');

/** Whether what the person said to a run tells it that it got something wrong. */
export function isCorrection(sentence: string): boolean {
  return CORRECTION.test(sentence.trim());
}

/** Null for a run that has not really ended: it asked a question, or handed its work on. */
function kindOfRun(record: Pick<LedgerRun, 'ok' | 'outcome' | 'loopHits'>): LedgerKind | null {
  const outcome = record.outcome ?? (record.ok ? 'done' : 'unfinished');
  if (outcome === 'asked' || outcome === 'handed-off') return null;
  if (outcome === 'stopped') return 'stopped';
  if (outcome !== 'done') return 'failed';
  return asNumber(record.loopHits) > 0 ? 'recovered' : 'ok';
}

/** The newest events after `since`, oldest first. */
export function ledgerEvents(
  records: readonly LedgerRun[],
  since: number,
  corrections: readonly { runId: string; at: number }[],
): LedgerEvent[] {
  const events: LedgerEvent[] = [];
  const add = (record: LedgerRun | undefined, kind: LedgerKind | null, at: number) => {
    if (!record || !kind || !(at > since) || isPrivateRun(record.task)) return;
    const skills = parseSkillPin(record.skillPin);
    if (skills.length > 0) events.push({ runId: record.id, skills, kind, at });
  };
  for (const record of records)
    add(record, kindOfRun(record), new Date(record.startedAt).getTime() + asNumber(record.ms));
  for (const { runId, at } of corrections)
    add(
      records.find(({ id }) => id === runId),
      'corrected',
      at,
    );
  return events.sort((first, second) => first.at - second.at).slice(-MAX_EVENTS);
}
