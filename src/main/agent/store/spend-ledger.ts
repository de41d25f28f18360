// What the person has allowed the agent to spend on calls, hires and payments: in each run, and this month.
import { monthKey } from '../../../shared/agent/safety/real-world.ts';
import { cleanRealWorld } from '../../../shared/agent/safety/real-world-settings.ts';
import { roundTo } from '../../../shared/basics/numbers.ts';
import { asNumber, asRecord, asString } from '../../../shared/basics/records.ts';
import { logger } from '../../core/log/logger.ts';
import { KeptState } from '../../core/store/kept-state.ts';
import { getSettings } from '../../core/store/settings.ts';

const log = logger('realworld');

const spentInRun = new Map<string, number>();

const currentMonth = () => monthKey(Date.now());

const ofMonth = new KeptState('realworld-spend.json', (stored) => {
  const { month, usd } = asRecord(stored);
  return { month: asString(month), usd: asNumber(usd) };
});

export function realWorldSettings() {
  return cleanRealWorld(getSettings().realWorld);
}

export function spentByRun(runId: string): number {
  return spentInRun.get(runId) ?? 0;
}

/** Throws while it is not known, so that no limit is taken for unused. */
export function spentThisMonth(): number {
  const { month, usd } = ofMonth.current;
  return month === currentMonth() ? usd : 0;
}

/** Before the money is spent. Throws when it cannot be written down; the payment must not go ahead then. */
export function noteRealWorldSpend(runId: string, amount: number | null | undefined): void {
  if (!amount || amount < 0) return;
  const inRun = spentByRun(runId) + amount;
  const inMonth = roundTo(spentThisMonth() + amount, 2);
  ofMonth.change(() => ({ month: currentMonth(), usd: inMonth }));
  spentInRun.set(runId, inRun);
  log.info(
    `$${amount.toFixed(2)} approved — this task $${inRun.toFixed(2)}, this month $${inMonth.toFixed(2)}`,
  );
}
