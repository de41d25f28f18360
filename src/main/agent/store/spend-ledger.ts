// What the person has allowed the agent to spend on calls, hires and payments: in each run, and this month.
import { monthKey } from '../../../shared/agent/safety/real-world.ts';
import { cleanRealWorld } from '../../../shared/agent/safety/real-world-settings.ts';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { roundTo } from '../../../shared/basics/numbers.ts';
import { asNumber, isRecord } from '../../../shared/basics/records.ts';
import { Slot } from '../../../shared/basics/slot.ts';
import { logger } from '../../core/log/logger.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { getSettings } from '../../core/store/settings.ts';
import { readStoredJson, writeStoredJson } from '../../core/store/stored-json.ts';

const log = logger('realworld');

/** The entries of the credential vault. */
export const walletEntries = new Slot<() => readonly { type: string }[]>('walletEntries');

const spentInRun = new Map<string, number>();

const spendFile = () => dataPath('realworld-spend.json');
const currentMonth = () => monthKey(Date.now());

export function realWorldSettings() {
  return cleanRealWorld(getSettings().realWorld);
}

export function walletHasPayment(): boolean {
  try {
    return walletEntries.current?.().some((entry) => entry.type === 'payment') ?? false;
  } catch {
    return false;
  }
}

export function spentByRun(runId: string): number {
  return spentInRun.get(runId) ?? 0;
}

export function spentThisMonth(): number {
  const stored = readStoredJson(spendFile(), isRecord);
  return stored?.month === currentMonth() ? asNumber(stored.usd) : 0;
}

export function noteRealWorldSpend(runId: string, amount: number | null | undefined): void {
  if (!amount || amount < 0) return;
  const inRun = spentByRun(runId) + amount;
  const inMonth = roundTo(spentThisMonth() + amount, 2);
  spentInRun.set(runId, inRun);
  try {
    writeStoredJson(spendFile(), { month: currentMonth(), usd: inMonth });
  } catch (error) {
    log.warn(`the month's spend could not be written: ${errorMessage(error)}`);
  }
  log.info(
    `$${amount.toFixed(2)} approved — this task $${inRun.toFixed(2)}, this month $${inMonth.toFixed(2)}`,
  );
}

/** @public Nothing calls it yet */
export function forgetRun(runId: string): void {
  spentInRun.delete(runId);
}
