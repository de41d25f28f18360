// How much the agent asks before it acts: the levels, the modes, and how they are offered and stored.
import { oneOf } from '../../basics/records.ts';
import type { Settings } from '../../settings/settings.ts';

const APPROVAL_LEVELS = ['every', 'sends', 'money', 'all'] as const;
export type ApprovalLevel = (typeof APPROVAL_LEVELS)[number];
/** "all" can be chosen for one task, but is never a standing setting. */
export type SecurityLevel = Exclude<ApprovalLevel, 'all'>;
export type RunMode = Settings['agentMode'];

export interface ApprovalRules {
  /** Every step that is not a read needs approval, not only the risky ones. */
  strict: boolean;
  /** What needs approval gets a card. Otherwise it goes ahead, unless it spends or deletes. */
  cards: boolean;
  /** A delete asks even when cards are off. */
  asksDeletes: boolean;
}

interface Choice<Id> {
  id: Id;
  label: string;
  detail: string;
}

export const SECURITY_LEVELS: readonly Choice<SecurityLevel>[] = [
  {
    id: 'sends',
    label: 'Ask before anything that sends, pays or deletes',
    detail:
      'It works without interrupting you, and stops for what cannot be taken back: sending something to someone, paying, deleting, replacing a file that you did not speak of, or running a command that you could not undo.',
  },
  {
    id: 'every',
    label: 'Ask before every action',
    detail:
      'It stops before every action that changes anything, including opening an app or typing into one. Slow on purpose.',
  },
  {
    id: 'money',
    label: 'Only ask for payments and deletes',
    detail:
      'It sends, posts and saves without stopping. It still asks before paying for anything or deleting anything.',
  },
];

export const TASK_APPROVALS: readonly Choice<ApprovalLevel>[] = [
  { id: 'every', label: 'Every step', detail: 'Asks before every action that changes anything.' },
  { id: 'sends', label: 'Sends, payments & deletes', detail: 'Asks before sending, paying or deleting.' },
  {
    id: 'money',
    label: 'Only payments & deletes',
    detail: 'Sends, posts and saves without stopping. Asks before paying or deleting.',
  },
  {
    id: 'all',
    label: 'Approve all — run end to end',
    detail: 'Runs the whole task without stopping. Payments still ask you first, and Stop always stops it.',
  },
];

export const AGENT_MODES: readonly Choice<RunMode>[] = [
  { id: 'agent', label: 'Agent', detail: 'Does the work: opens, types, sends and saves for you.' },
  {
    id: 'ask',
    label: 'Ask',
    detail: 'Only reads and answers. It never clicks, types, sends or changes a file.',
  },
];

type SecuritySettings = Pick<Settings, 'agentSecurity' | 'agentAskFirst'>;

export function securityLevel(settings: Partial<SecuritySettings>): SecurityLevel {
  if (settings.agentSecurity === 'strict') return 'every';
  return settings.agentAskFirst === true ? 'sends' : 'money';
}

/** Whether the user wants to be asked before anything is sent, posted or saved in a service. */
export function asksBeforeSending(settings: Partial<SecuritySettings>): boolean {
  return approvalRules(securityLevel(settings)).cards;
}

export function securityPatch(level: ApprovalLevel): SecuritySettings {
  return {
    agentSecurity: level === 'every' ? 'strict' : 'balanced',
    agentAskFirst: level === 'every' || level === 'sends',
  };
}

export function readTaskApproval(value: unknown): ApprovalLevel | null {
  return oneOf(value, APPROVAL_LEVELS, null);
}

export function approvalRules(level: ApprovalLevel): ApprovalRules {
  const cards = level === 'every' || level === 'sends';
  return { strict: level === 'every', cards, asksDeletes: cards || level === 'money' };
}
