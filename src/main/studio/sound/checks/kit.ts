// Nothing calls it yet: whether sounds that are played together get in each other's way.
import type { Features } from '../analysis/features.ts';
import { PRODUCER_RULES } from '../rules/mixing.ts';
import { keysCompatible } from '../theory/mood.ts';
import type { Finding } from './delivery.ts';

const SAME_TEMPO = 0.03;

export interface KitItem {
  name: string;
  f: Features;
}

function tempoClash(tempos: readonly number[]): boolean {
  const [first = 0] = tempos;
  const isNear = (tempo: number, wanted: number) => Math.abs(tempo / wanted - 1) <= SAME_TEMPO;
  const differs = Math.max(...tempos) / Math.min(...tempos) - 1 > SAME_TEMPO;
  return (
    differs && !tempos.every((tempo) => [first, 2 * first, first / 2].some((each) => isNear(tempo, each)))
  );
}

/** @public Nothing calls it yet */
export function kitFindings(items: readonly KitItem[]): Finding[] {
  const warnings: string[] = [];
  const low = items.filter(
    ({ f: { bands } }) => Math.max(bands.sub, bands.low) > PRODUCER_RULES.lowEndClashDb,
  );
  if (low.length >= 2) {
    const names = low.map(({ name }) => name).join(' and ');
    warnings.push(`${names} both live in the low end. ${PRODUCER_RULES.why.lowEnd}`);
  }
  for (const [index, { name, f }] of items.entries()) {
    for (const { name: other, f: second } of items.slice(index + 1)) {
      if (keysCompatible(f.key, f.mode, second.key, second.mode) !== false) continue;
      const keys = [`${name} (${f.key} ${f.mode})`, `${other} (${second.key} ${second.mode})`];
      warnings.push(`${keys.join(' and ')} are in clashing keys.`);
    }
  }
  const tempos = items.map(({ f }) => f.bpm).filter((bpm) => bpm > 0);
  if (tempos.length >= 2 && tempoClash(tempos))
    warnings.push(`Tempos differ (${tempos.map(Math.round).join(', ')} BPM): stretch to one tempo.`);
  if (warnings.length === 0)
    return [{ level: 'ok', text: 'They sit together: keys, tempos and low end agree.' }];
  return warnings.map((text) => ({ level: 'warn', text }));
}
