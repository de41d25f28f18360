// Reads the stored lists. Shortcuts of the older form could hold steps that need the agent: those become routines.
import {
  asList,
  asRecord,
  asString,
  asStrings,
  isFiniteNumber,
  isOneOf,
  isRecord,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import type { ActionStep } from '../../../../shared/commands/action-plan.ts';
import {
  type AgentRoutine,
  COMMAND_STEP_KINDS,
  isCommandStep,
  type VoiceShortcut,
} from '../../../../shared/commands/voice-shortcuts.ts';
import type { Snippet } from '../../../../shared/data/app-data.ts';
import { cleanSchedule } from './drafts.ts';
import { canBeSaid } from './phrases.ts';
import { stepsInWords } from './step-words.ts';

export interface Conversion {
  commands: VoiceShortcut[];
  routines: AgentRoutine[];
  /** One sentence for each shortcut that was converted or refused. */
  lines: string[];
  unconverted: UnknownRecord[];
}

interface Older {
  record: UnknownRecord;
  name: string;
  phrases: string[];
  steps: UnknownRecord[];
}

function readOlder(stored: unknown): Older {
  const record = asRecord(stored);
  const all = asStrings(record.phrases);
  const phrases = all.filter(canBeSaid);
  const steps = asList(record.steps)
    .filter(isRecord)
    .filter(({ kind }) => typeof kind === 'string');
  return { record, name: phrases[0] || all[0] || '(no phrase)', phrases, steps };
}

function readStep(stored: UnknownRecord): ActionStep[] {
  if (!isOneOf(stored.kind, COMMAND_STEP_KINDS)) return [];
  const step: ActionStep = { kind: stored.kind };
  for (const name of ['target', 'args', 'combo', 'text'] as const) {
    if (typeof stored[name] === 'string') step[name] = stored[name];
  }
  for (const name of ['repeat', 'ms'] as const) {
    if (isFiniteNumber(stored[name])) step[name] = stored[name];
  }
  if (stored.until === 'window') step.until = stored.until;
  return [step];
}

function asCommand({ record, phrases, steps }: Older): VoiceShortcut {
  const { confirm: _confirm, ...kept } = record;
  return {
    ...kept,
    id: asString(record.id),
    phrases,
    steps: steps.flatMap(readStep),
    enabled: record.enabled === true,
  };
}

export function readRoutine(record: UnknownRecord): AgentRoutine {
  return {
    ...record,
    id: asString(record.id),
    phrases: asStrings(record.phrases),
    instruction: asString(record.instruction),
    apps: asStrings(record.apps),
    askFirst: Boolean(record.askFirst),
    schedule: cleanSchedule(record.schedule),
    enabled: record.enabled === true,
  };
}

function asRoutine({ record, name, phrases, steps }: Older, snippets: readonly Snippet[]) {
  const words = stepsInWords(steps, snippets);
  const id = asString(record.id);
  const routine: AgentRoutine = {
    id,
    phrases,
    instruction: words.flatMap(({ line }) => line ?? []).join('\n') || `Do what “${name}” used to do.`,
    apps: [...new Set(words.flatMap(({ app }) => app ?? []))],
    askFirst: Boolean(record.confirm) || steps.some(({ kind }) => kind === 'tool'),
    schedule: null,
    enabled: record.enabled !== false,
    ...(typeof record.createdAt === 'string' && { createdAt: record.createdAt }),
    migratedFrom: id,
  };
  const reason = words.find((step) => step.reason)?.reason ?? 'needs the agent';
  const caution = words.some(({ inexact }) => inexact)
    ? ' Part of it could not be put into words exactly, so check what it says.'
    : '';
  return { routine, line: `“${name}” is now an agent routine because it ${reason}.${caution}` };
}

export function migrateShortcuts(stored: readonly unknown[], snippets: readonly Snippet[]): Conversion {
  const conversion: Conversion = { commands: [], routines: [], lines: [], unconverted: [] };
  for (const older of stored.map(readOlder)) {
    const missing = (older.phrases.length === 0 && 'phrase') || (older.steps.length === 0 && 'steps');
    if (missing) {
      conversion.unconverted.push(older.record);
      conversion.lines.push(
        `“${older.name}” had no ${missing}, so it could not be converted. It is kept here so you can rebuild it.`,
      );
    } else if (older.steps.every(isCommandStep)) {
      conversion.commands.push(asCommand(older));
    } else {
      const { routine, line } = asRoutine(older, snippets);
      conversion.routines.push(routine);
      conversion.lines.push(line);
    }
  }
  return conversion;
}
