// Which speech model and which voices fit on this computer. Pure, so every rule can be tested as a row.
import {
  BASE_MODEL,
  BEST_MODEL,
  catalogueRow,
  TINY_MODEL,
} from '../../../../shared/transcription/local-models.ts';

export const MIB = 1024 ** 2;
export const GIB = 1024 ** 3;

/** Always left free. */
const DISK_SAFETY_MARGIN = 3 * GIB;
const BEST_MODEL_MIN_RAM = 8 * GIB;
/** A model that is not listed is only ever the user's own choice. */
const PREFERENCE = [BEST_MODEL, BASE_MODEL, TINY_MODEL];

export interface DiskFacts {
  freeBytes: number;
  totalRamBytes: number;
}

export interface MachineFacts extends DiskFacts {
  /** By model id, the bytes that are on disk already. */
  partial?: Readonly<Record<string, number>>;
  /** The `localModel` setting. */
  current?: string;
  downloaded?: readonly string[];
}

export interface SpeechModelChoice {
  model: string | null;
  download: boolean;
  changeSetting: boolean;
  /** A clause for the log. */
  why: string;
}

export interface VoiceNeed {
  id: string;
  approxBytes: number;
}

function runnable(id: string, { totalRamBytes }: DiskFacts): boolean {
  return id !== BEST_MODEL || totalRamBytes >= BEST_MODEL_MIN_RAM;
}

export function bytesToCome(id: string, { partial }: MachineFacts): number {
  return Math.max(0, (catalogueRow(id)?.approxBytes ?? Infinity) - (partial?.[id] ?? 0));
}

export function affordable(id: string, facts: MachineFacts): boolean {
  return facts.freeBytes - bytesToCome(id, facts) >= DISK_SAFETY_MARGIN && runnable(id, facts);
}

function shortfall({ freeBytes, totalRamBytes }: DiskFacts): string {
  return totalRamBytes < BEST_MODEL_MIN_RAM
    ? `${Math.round(totalRamBytes / GIB)}GB of memory is too little for the best model`
    : `${Math.round(freeBytes / MIB)}MB free, and ${DISK_SAFETY_MARGIN / GIB}GB is always kept free`;
}

export function chooseSpeechModel(facts: MachineFacts): SpeechModelChoice {
  const current = catalogueRow(facts.current)?.id;
  const isHere = (id: string) => (facts.downloaded ?? []).includes(id) && runnable(id, facts);
  const take = (model: string, why: string) => ({
    model,
    download: !isHere(model),
    changeSetting: model !== current,
    why,
  });

  if (current && isHere(current)) return take(current, 'already on this computer');
  if (current && affordable(current, facts)) return take(current, 'chosen, and there is room for it');
  const here = PREFERENCE.find(isHere);
  if (here) {
    return take(
      here,
      current ? 'the chosen model does not fit, and this one is already here' : 'already on this computer',
    );
  }
  const fitting = PREFERENCE.find((id) => affordable(id, facts));
  if (fitting) return take(fitting, fitting === BEST_MODEL ? 'the best model fits' : shortfall(facts));
  return {
    model: null,
    download: false,
    changeSetting: false,
    why: `not enough free space (${shortfall(facts)})`,
  };
}

/** In order, as far as space allows. `reservedBytes` are still to come for the speech model. */
export function chooseVoices<Need extends VoiceNeed>(
  needs: readonly Need[],
  freeBytes: number,
  reservedBytes: number,
): Need[] {
  let budget = freeBytes - reservedBytes - DISK_SAFETY_MARGIN;
  const chosen: Need[] = [];
  for (const need of needs) {
    if (need.approxBytes > budget) continue;
    budget -= need.approxBytes;
    chosen.push(need);
  }
  return chosen;
}
