// What started a run. A run that nothing here accounts for is refused.

export type RunTrigger =
  | 'hotkey'
  | 'caps'
  | 'wake'
  | 'typed'
  | 'follow_up'
  | 'answer'
  | 'again'
  | 'tray'
  | 'card'
  | 'chat'
  | 'scheduled'
  | 'resume'
  | 'job'
  | 'other';

export type RunStarter = RunTrigger | 'demo';

const SPOKEN = new Set<RunStarter>(['hotkey', 'caps', 'wake', 'tray', 'card', 'follow_up', 'other']);

/** Whether the agent's microphone was opened for the request. */
export const isSpoken = (trigger: RunStarter) => SPOKEN.has(trigger);

export interface StarterFlags {
  job?: boolean;
  followUp?: boolean;
  resume?: boolean;
  scheduled?: boolean;
  /** What the person did, as the request says. */
  trigger?: RunStarter;
}

export function runStartedBy(flags: StarterFlags): RunStarter | null {
  if (flags.job) return 'job';
  if (flags.followUp) return 'follow_up';
  if (flags.resume) return 'resume';
  return flags.trigger ?? (flags.scheduled ? 'scheduled' : null);
}

const ACTIVATIONS: readonly [reason: RegExp, trigger: RunTrigger][] = [
  [/^Caps Lock/, 'caps'],
  [/^follow-up key|follow-up button/, 'follow_up'],
  [/^agent key/, 'hotkey'],
  [/^the wake word$/, 'wake'],
  [/^the tray menu$/, 'tray'],
  [/^the card's/, 'card'],
  [/^a chat message$/, 'chat'],
];

/** The trigger behind the reason for which the agent's microphone was opened. */
export function triggerForActivation(reason: string): RunTrigger {
  return ACTIVATIONS.find(([pattern]) => pattern.test(reason))?.[1] ?? 'other';
}
