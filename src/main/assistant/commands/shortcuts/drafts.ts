// Checks what a page or the agent wants to save. The first fault is answered with one sentence.
import type { Schedule } from '../../../../shared/agent/routines/routine.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import {
  asList,
  asNumber,
  asRecord,
  asString,
  isRecord,
  oneOf,
  toText,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { DAY_SHAPE } from '../../../../shared/basics/time.ts';
import { type ActionStep, keysStep } from '../../../../shared/commands/action-plan.ts';
import { appSlotOf } from '../../../../shared/commands/default-apps.ts';
import {
  DEFAULT_SCHEDULE_TIME,
  DEFAULT_WAIT_MS,
  fillTail,
  MAX_REPEAT,
  MAX_WAIT_MS,
  MIN_INSTRUCTION_CHARS,
  type RoutineDraft,
  type VoiceCommandDraft,
} from '../../../../shared/commands/voice-shortcuts.ts';
import { type Said, said, type Sayable } from '../../../../shared/language/said.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { cleanPhrases } from './phrases.ts';

export type Checked<Draft> = { draft: Draft } | { error: Sayable };

const MAX_STEPS = 12;
const MAX_APPS = 12;
const MAX_CHARS = {
  app: 300,
  link: 2000,
  combo: 40,
  text: 5000,
  snippetId: 120,
  instruction: 2000,
  appName: 40,
};
const INTERVAL_MINUTES = { least: 15, usual: 60, most: 1440 };

const LINK = /^https?:\/\/[^\s/]\S*$/i;
const COMBO = /^[a-z0-9]+(?:\+[a-z0-9]+)*$/;
const TIME = /^(?:[01]?\d|2[0-3]):[0-5]\d$/;

const NOTHING_TO_SAVE = { error: 'Nothing to save.' };

function field(value: unknown, limit: number): string {
  return cutText(asString(value), limit).trim();
}

/** A number, also when it was written as text. */
function numberIn(value: unknown): number {
  return toText(value).trim() ? Number(value) : NaN;
}

/** The step as it is stored, or what is wrong with it. */
function checkStep(step: UnknownRecord, position: number): ActionStep | { error: Said } {
  const fault = (advice: Said) => ({ error: said('Step {n}: {advice}', { n: position, advice }) });
  switch (step.kind) {
    case 'launch':
    case 'focus': {
      const target = field(step.target, MAX_CHARS.app);
      return target
        ? { kind: 'launch', target: appSlotOf(target) ?? target }
        : fault(said('say which app to open.'));
    }
    case 'url': {
      const target = field(step.target, MAX_CHARS.link);
      return LINK.test(fillTail(target, 'x'))
        ? { kind: 'url', target }
        : fault(said('the link has to start with https://'));
    }
    case 'keys': {
      const combo = field(step.combo, MAX_CHARS.combo).toLowerCase();
      const repeat = clamp(Math.round(asNumber(step.repeat, 1)), 1, MAX_REPEAT);
      return COMBO.test(combo)
        ? keysStep(combo, repeat > 1 ? repeat : undefined)
        : fault(said('record the keys to press.'));
    }
    case 'text': {
      const text = cutText(asString(step.text), MAX_CHARS.text);
      return text.trim() ? { kind: 'text', text } : fault(said('write the text.'));
    }
    case 'snippet': {
      const target = field(step.target, MAX_CHARS.snippetId);
      return target ? { kind: 'snippet', target } : fault(said('choose a snippet.'));
    }
    case 'wait':
      return {
        kind: 'wait',
        ms: clamp(Math.round(asNumber(numberIn(step.ms), DEFAULT_WAIT_MS)), 0, MAX_WAIT_MS),
      };
    default:
      return {
        error: said('Step {n} needs the agent. Make it an agent routine instead.', { n: position }),
      };
  }
}

function isEnabled({ enabled }: UnknownRecord): boolean {
  return enabled === undefined || Boolean(enabled);
}

export function sanitiseDraft(draft: unknown): Checked<VoiceCommandDraft> {
  if (!isRecord(draft)) return NOTHING_TO_SAVE;
  const cleaned = cleanPhrases(draft.phrases);
  if ('error' in cleaned) return cleaned;
  const given = asList(draft.steps);
  if (given.length === 0) return { error: 'Add at least one step.' };
  if (given.length > MAX_STEPS) return { error: `At most ${MAX_STEPS} steps.` };
  const checked = given.map((step, index) => checkStep(asRecord(step), index + 1));
  const faulty = checked.find((step) => 'error' in step);
  if (faulty) return faulty;
  return {
    draft: {
      ...cleaned,
      steps: checked.flatMap((step) => ('error' in step ? [] : [step])),
      enabled: isEnabled(draft),
    },
  };
}

function cleanDays(list: unknown): number[] {
  const days = asList(list)
    .map(numberIn)
    .filter((day) => Number.isInteger(day) && day >= 0 && day <= 6);
  return [...new Set(days)].toSorted((first, second) => first - second);
}

export function cleanSchedule(value: unknown): Schedule | null {
  const given = asRecord(value);
  const kind = oneOf(given.kind, ['daily', 'weekly', 'interval', 'once'], null);
  if (!kind) return null;
  const time = TIME.test(asString(given.time)) ? asString(given.time) : DEFAULT_SCHEDULE_TIME;
  if (kind === 'interval') {
    const { least, usual, most } = INTERVAL_MINUTES;
    return {
      kind,
      time,
      everyMinutes: clamp(Math.round(numberIn(given.everyMinutes) || usual), least, most),
    };
  }
  if (kind === 'once')
    return DAY_SHAPE.test(asString(given.date)) ? { kind, time, date: asString(given.date) } : null;
  const days = cleanDays(given.days);
  if (days.length > 0) return { kind, time, days };
  return kind === 'daily' ? { kind, time } : null;
}

export function sanitiseRoutine(draft: unknown): Checked<RoutineDraft> {
  if (!isRecord(draft)) return NOTHING_TO_SAVE;
  const cleaned = cleanPhrases(draft.phrases);
  if ('error' in cleaned) return cleaned;
  const instruction = field(draft.instruction, MAX_CHARS.instruction);
  if (instruction.length < MIN_INSTRUCTION_CHARS) return { error: 'Say what the agent should do.' };
  const names = asList(draft.apps)
    .map((name) => field(name, MAX_CHARS.appName))
    .filter(Boolean);
  return {
    draft: {
      ...cleaned,
      instruction,
      apps: [...new Set(names)].slice(0, MAX_APPS),
      askFirst: Boolean(draft.askFirst),
      schedule: cleanSchedule(draft.schedule),
      enabled: isEnabled(draft),
    },
  };
}
