// The user's own phrases: voice commands, which run fixed steps, and agent routines, which start a run.
import type { Sayable } from '../language/said.ts';
import type { Schedule } from '../agent/routines/routine.ts';
import { approvalFromWords, grantsPermission } from '../agent/safety/request-words.ts';
import { isOneOf } from '../basics/records.ts';
import { listInWords } from '../text/strings.ts';
import type { ActionStep } from './action-plan.ts';

/** At the end of a phrase it takes the rest of what was said; in a step or an instruction it gives that back. */
export const TAIL_SLOT = '{text}';
export const MAX_WAIT_MS = 5000;
export const DEFAULT_WAIT_MS = 500;
export const MAX_REPEAT = 20;
export const MIN_INSTRUCTION_CHARS = 3;
export const DEFAULT_SCHEDULE_TIME = '09:00';

/** Every other kind of step needs the agent. */
export const COMMAND_STEP_KINDS = ['launch', 'focus', 'url', 'keys', 'text', 'snippet', 'wait'] as const;

export const ROUTINE_APPS = [
  'Browser',
  'Gmail',
  'Outlook',
  'Google Calendar',
  'Google Docs',
  'Google Sheets',
  'Slack',
  'Microsoft Teams',
  'WhatsApp',
  'Notion',
  'Meeting notes',
  'Notes',
  'Files on this computer',
];

export interface VoiceCommandDraft {
  phrases: string[];
  steps: ActionStep[];
  enabled: boolean;
}

export interface VoiceShortcut extends VoiceCommandDraft {
  id: string;
  createdAt?: string;
  /** The agent wrote its steps, and the user has not agreed to them yet. */
  unseen?: true;
}

export interface RoutineDraft {
  phrases: string[];
  instruction: string;
  apps: string[];
  /** Ask before sending, posting or changing anything. */
  askFirst: boolean;
  schedule: Schedule | null;
  enabled: boolean;
}

export interface AgentRoutine extends RoutineDraft {
  id: string;
  createdAt?: string;
  /** The id of the older shortcut that it was converted from. */
  migratedFrom?: string;
  /** The agent wrote its instruction, so nothing in that counts as the user's leave. */
  byAgent?: true;
}

/** The answer to adding or editing, which always carries the list as it is afterwards. */
export type SaveReply<List> = { ok: boolean; error?: Sayable } & List;

export interface TestReply {
  ok: boolean;
  label: string;
  ms?: number;
  error?: Sayable;
}

export function isCommandStep(step: { kind?: unknown }): boolean {
  return isOneOf(step.kind, COMMAND_STEP_KINDS);
}

export function hasTailSlot(phrase: string): boolean {
  return phrase.trimEnd().toLowerCase().endsWith(TAIL_SLOT);
}

export function withoutTailSlot(phrase: string): string {
  return hasTailSlot(phrase) ? phrase.trimEnd().slice(0, -TAIL_SLOT.length) : phrase;
}

/** The tail is spoken text, so a "$" in it must not be read as a replacement pattern. */
export function fillTail(text: string, tail: string): string {
  return text.replaceAll(TAIL_SLOT, () => tail);
}

/** What the agent is asked to do. */
export function routineTask(
  routine: Pick<RoutineDraft, 'instruction' | 'apps' | 'askFirst'>,
  tail = '',
): string {
  const instruction = fillTail(routine.instruction, tail.trim())
    .replace(/[ \t]+\n/g, '\n')
    .trim();
  // A name that says more than which app it is would pass for the user's words.
  const apps = routine.apps.filter((app) => app && !approvalFromWords(app) && !grantsPermission(app));
  return [
    instruction,
    apps.length > 0 && `Use ${listInWords(apps)} for this.`,
    routine.askFirst && 'Ask me before you send, post or change anything.',
  ]
    .filter(Boolean)
    .join('\n');
}
