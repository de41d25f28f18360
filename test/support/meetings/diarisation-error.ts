// Scores who was said to speak when against who really did, to measure how well voices are told apart.
import type { Stretch } from '../../../src/main/personal/meetings/speakers/timeline.ts';
import { hungarian } from './hungarian.ts';

const BIN_MS = 10;
/** Nobody can say to the millisecond when somebody began to speak. */
const COLLAR_MS = 250;

interface SpokenStretch extends Stretch {
  speaker: string;
}

interface DiarisationScore {
  /** The share of speech that was missed, made up, or given to somebody else. */
  der: number;
  missedMs: number;
  falseAlarmMs: number;
  confusionMs: number;
  scoredMs: number;
  /** The real speaker behind each of the hypothesis. */
  mapping: Map<string, string | null>;
}

const binOf = (ms: number) => Math.round(ms / BIN_MS);

/** For each speaker, the bins in which they talk. */
function activeBins(stretches: readonly SpokenStretch[], size: number): Map<string, Uint8Array> {
  const active = new Map<string, Uint8Array>();
  for (const { speaker, start, end } of stretches) {
    const bins = active.get(speaker) ?? new Uint8Array(size);
    active.set(speaker, bins.fill(1, Math.max(0, binOf(start)), Math.min(size, binOf(end))));
  }
  return active;
}

export function diarisationError(
  reference: readonly SpokenStretch[],
  hypothesis: readonly SpokenStretch[],
  collarMs = COLLAR_MS,
): DiarisationScore {
  const end = [...reference, ...hypothesis].reduce((latest, stretch) => Math.max(latest, stretch.end), 0);
  const size = Math.ceil(end / BIN_MS) + 1;
  const real = activeBins(reference, size);
  const said = activeBins(hypothesis, size);
  const isScored = new Uint8Array(size).fill(1);
  const collar = binOf(collarMs);
  for (const edge of reference.flatMap((stretch) => [binOf(stretch.start), binOf(stretch.end)]))
    isScored.fill(0, Math.max(0, edge - collar), Math.min(size, edge + collar));
  const bins = [...isScored.keys()].filter((bin) => isScored[bin] === 1);

  const shared = [...said.values()].map((one) =>
    [...real.values()].map((other) => bins.filter((bin) => one[bin] && other[bin]).length),
  );
  const columns = hungarian(shared.map((row) => row.map((count) => -count)));
  const names = [...real.keys()];
  const mapping = new Map(
    [...said.keys()].map((speaker, row) => {
      const column = columns[row] ?? -1;
      return [speaker, shared[row]?.[column] ? (names[column] ?? null) : null];
    }),
  );

  let [scored, missed, falseAlarm, confusion] = [0, 0, 0, 0];
  for (const bin of bins) {
    const speaking = [...said].filter(([, active]) => active[bin]);
    const right = speaking.filter(([speaker]) => real.get(mapping.get(speaker) ?? '')?.[bin]).length;
    const really = [...real.values()].filter((active) => active[bin]).length;
    scored += really;
    missed += Math.max(0, really - speaking.length);
    falseAlarm += Math.max(0, speaking.length - really);
    confusion += Math.min(really, speaking.length) - right;
  }
  return {
    der: scored === 0 ? 0 : (missed + falseAlarm + confusion) / scored,
    missedMs: missed * BIN_MS,
    falseAlarmMs: falseAlarm * BIN_MS,
    confusionMs: confusion * BIN_MS,
    scoredMs: scored * BIN_MS,
    mapping,
  };
}
