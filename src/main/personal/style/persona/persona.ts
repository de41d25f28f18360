// The user's persona: measured here, changed by the user, and uploaded for the agent's prompts.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asNumber, asRecord, asString } from '../../../../shared/basics/records.ts';
import { DAY_MS } from '../../../../shared/basics/time.ts';
import {
  effectivePersona,
  type InferredPersona,
  isPersonaTrait,
  type PersonaStatus,
  type PersonaTraits,
  readInferred,
  readOverrides,
  readTraitValue,
} from '../../../../shared/style/persona.ts';
import { credentials } from '../../../core/account/credentials.ts';
import { logger } from '../../../core/log/logger.ts';
import { sha1Hex } from '../../../core/store/digest.ts';
import { KeptState } from '../../../core/store/kept-state.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { dictationSamples, ownRequests } from '../own-texts.ts';
import { isOlderThan, upload } from '../upload.ts';
import { measureVoice } from '../voice/measure.ts';
import { inferPersona } from './infer.ts';

const log = logger('persona');

const RUNS_BETWEEN = 10;

interface PersonaRecord {
  overrides: Partial<PersonaTraits>;
  measured: InferredPersona | null;
  measuredAt: string | null;
  /** When the server last took it. */
  savedAt: string | null;
  /** Of the traits that the server took. */
  hash: string;
  /** How many requests there were at the last measurement. */
  runsAtMeasure: number;
}

function readRecord(stored: unknown): PersonaRecord {
  const { overrides, measured, measuredAt, savedAt, hash, runsAtMeasure } = asRecord(stored);
  return {
    overrides: readOverrides(overrides),
    measured: readInferred(measured),
    measuredAt: asString(measuredAt) || null,
    savedAt: asString(savedAt) || null,
    hash: asString(hash),
    runsAtMeasure: asNumber(runsAtMeasure),
  };
}

const record = new KeptState('persona.json', readRecord, { indent: 2 });

const note = (patch: Partial<PersonaRecord>) => record.note((before) => ({ ...before, ...patch }));
const choose = (overrides: PersonaRecord['overrides']) =>
  record.change((before) => ({ ...before, overrides }));

function traitsNow(): PersonaTraits {
  const { measured, overrides } = record.current;
  return effectivePersona(measured?.traits ?? null, overrides);
}

export function personaStatus(): PersonaStatus {
  const { measured, overrides, savedAt } = record.current;
  return {
    traits: traitsNow(),
    inferred: measured?.traits ?? null,
    overrides,
    from: measured?.from ?? null,
    basis: measured?.basis ?? null,
    savedAt,
  };
}

/** Whether the server holds a persona. */
export function personaReady(): boolean {
  return record.current.savedAt !== null;
}

/** The server lost it with the account. What the user chose stays here, and the next account gets it. */
export function personaLost(): void {
  note({ savedAt: null, hash: '', measuredAt: null });
}

async function uploadPersona(force: boolean): Promise<void> {
  if (!credentials()) return;
  const traits = traitsNow();
  const hash = sha1Hex(JSON.stringify(traits));
  if (!force && personaReady() && hash === record.current.hash) return;
  if (await upload('/api/persona', { traits })) note({ hash, savedAt: new Date().toISOString() });
}

function measure(): void {
  const requests = ownRequests();
  const voice = measureVoice(dictationSamples());
  const measured = inferPersona({
    requests,
    voice: voice.texts > 0 ? voice : null,
    settings: getSettings(),
  });
  note({ measured, measuredAt: new Date().toISOString(), runsAtMeasure: requests.length });
}

/** With `force`, the server gets it again even if it has not changed. */
async function refreshPersona(force = false): Promise<PersonaStatus> {
  try {
    measure();
  } catch (error) {
    log.error(`could not be measured: ${errorMessage(error)}`);
    return personaStatus();
  }
  await uploadPersona(force);
  return personaStatus();
}

/** Without a value, the trait goes back to what was learned. What is not known changes nothing. */
export async function setPersonaTrait(trait: unknown, value: unknown): Promise<PersonaStatus> {
  if (!isPersonaTrait(trait)) return personaStatus();
  const { [trait]: _before, ...others } = record.current.overrides;
  if (value === null) choose(others);
  else if (readTraitValue(trait, value) === undefined) return personaStatus();
  else choose(readOverrides({ ...others, [trait]: value }));
  await uploadPersona(false);
  return personaStatus();
}

export function resetPersona(): Promise<PersonaStatus> {
  choose({});
  return refreshPersona(true);
}

/** Measures again once enough requests have come in. */
export function personaNoteRun(): void {
  if (ownRequests().length - record.current.runsAtMeasure >= RUNS_BETWEEN) void refreshPersona();
}

/** For the start of the program. */
export async function refreshDailyPersona(): Promise<void> {
  if (credentials() && isOlderThan(DAY_MS, record.current.measuredAt)) await refreshPersona();
}
