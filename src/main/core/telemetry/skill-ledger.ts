// Tells the server how runs with its skills went, so that it can repair the ones that fail.
import {
  isCorrection,
  LEDGER_KINDS,
  ledgerEvents,
  type LedgerEvent,
  type LedgerRun,
  type SkillPinItem,
} from '../../../shared/agent/skills/ledger.ts';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { asList, asNumber, asRecord, asString, isOneOf, isRecord } from '../../../shared/basics/records.ts';
import { MINUTE_MS, type Timer } from '../../../shared/basics/time.ts';
import { call } from '../account/api-call.ts';
import { account } from '../account/credentials.ts';
import { logger } from '../log/logger.ts';
import { jsonRequest } from '../net/answers.ts';
import { dataPath } from '../store/data-folder.ts';
import { isIncognito, onIncognito, privacyScoped } from '../store/incognito.ts';
import { readStoredJson, writeStoredJson } from '../store/stored-json.ts';
import { consent } from './outbox/connection.ts';

const log = logger('learn');

const MAX_PENDING = 200;
const SEND_BATCH = 50;
const RETRY_MS = MINUTE_MS;
const REQUEST_TIMEOUT_MS = 10_000;
const MAX_SKILLS = 8;
const MAX_VERSION = 1_000_000;
const RUN_ID = /^[\w-]{8,80}$/;
const SKILL_ID = /^[a-z0-9][\w.-]{1,63}$/i;

let running: Promise<void> | undefined;
let retry: Timer | undefined;
let stopWatching: Unsubscribe | undefined;

const ledgerPath = () => dataPath('skill-feedback.json');
const isSameEvent = (first: LedgerEvent, second: LedgerEvent) =>
  first.runId === second.runId && first.kind === second.kind;

/** Whose events may be queued and sent at this moment, if anyone's. */
function currentOwner(): string | undefined {
  return !isIncognito() && consent().events ? account()?.id : undefined;
}

function isSkill(value: unknown): value is SkillPinItem {
  const { id, version } = asRecord(value);
  return (
    SKILL_ID.test(asString(id)) &&
    Number.isInteger(version) &&
    Number(version) >= 1 &&
    Number(version) <= MAX_VERSION
  );
}

function isLedgerEvent(value: unknown): value is LedgerEvent {
  const { runId, skills, kind, at } = asRecord(value);
  const hasSkills = Array.isArray(skills) && skills.length <= MAX_SKILLS && skills.every(isSkill);
  return RUN_ID.test(asString(runId)) && hasSkills && isOneOf(kind, LEDGER_KINDS) && asNumber(at) > 0;
}

/** Another account's ledger counts as empty, and the next write replaces it. */
function readLedger(ownerId: string): LedgerEvent[] {
  const stored = readStoredJson(ledgerPath(), isRecord);
  return stored?.ownerId === ownerId ? asList(stored.events).filter(isLedgerEvent).slice(-MAX_PENDING) : [];
}

function writeLedger(ownerId: string, events: LedgerEvent[]): boolean {
  try {
    writeStoredJson(ledgerPath(), { ownerId, events: events.slice(-MAX_PENDING) });
    return true;
  } catch (error) {
    log.warn('could not save the skill feedback outbox:', errorMessage(error));
    return false;
  }
}

function cancelRetry(): void {
  clearTimeout(retry);
  retry = undefined;
}

function scheduleRetry(): void {
  retry ??= setTimeout(() => {
    retry = undefined;
    void drainSkillLedger();
  }, RETRY_MS).unref();
}

// The scope ends the drain at any move of the incognito switch, even one that was taken back at once.
const sendLedger = privacyScoped(async (ownerId: string): Promise<void> => {
  for (;;) {
    const batch = readLedger(ownerId).slice(0, SEND_BATCH);
    if (batch.length === 0) return;
    const response = await call(
      '/api/skills/repair-events',
      jsonRequest({ events: batch }),
      REQUEST_TIMEOUT_MS,
    ).catch(() => null);
    if (currentOwner() !== ownerId) return;
    if (!response || response.status === 401 || response.status === 409 || response.status >= 500)
      return scheduleRetry();
    if (!response.ok) log.warn(`the Worker refused skill feedback (${response.status}); dropping this batch`);
    const rest = readLedger(ownerId).filter((event) => !batch.some((sent) => isSameEvent(sent, event)));
    if (!writeLedger(ownerId, rest)) return;
  }
});

export async function drainSkillLedger(): Promise<void> {
  const ownerId = currentOwner();
  if (ownerId) running ??= sendLedger(ownerId).finally(() => (running = undefined));
  await running;
}

function queue(event: LedgerEvent | undefined): void {
  const ownerId = currentOwner();
  if (!ownerId || !isLedgerEvent(event)) return;
  const events = readLedger(ownerId);
  if (!events.some((queued) => isSameEvent(queued, event))) writeLedger(ownerId, [...events, event]);
  void drainSkillLedger();
}

export function noteSkillRun(run: LedgerRun): void {
  queue(ledgerEvents([run], 0, [])[0]);
}

/** For a sentence that was addressed to an existing run. */
export function notePossibleCorrection(runId: string | null | undefined, sentence: string): void {
  if (runId && isCorrection(sentence)) queue({ runId, skills: [], kind: 'corrected', at: Date.now() });
}

export function startSkillLedger(): void {
  stopWatching ??= onIncognito(cancelRetry);
  void drainSkillLedger();
}

export function stopSkillLedger(): void {
  stopWatching?.();
  stopWatching = undefined;
  cancelRetry();
}
