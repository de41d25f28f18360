// The kinds of step as the editor offers and shows them, and the commands to start from.
import { AppWindow, Keyboard, Link, type LucideIcon, TextQuote, Timer, Type } from 'lucide-react';
import type { ActionStep } from '../../../../shared/commands/action-plan.ts';
import {
  APP_SLOT_LABELS,
  appSlotOf,
  defaultAppLabel,
  type DefaultApps,
} from '../../../../shared/commands/default-apps.ts';
import {
  DEFAULT_WAIT_MS,
  TAIL_SLOT,
  type VoiceCommandDraft,
} from '../../../../shared/commands/voice-shortcuts.ts';
import type { Snippet } from '../../../../shared/data/app-data.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { keyComboLabel } from '../../../kit/keys/key-names.ts';
import { phrase, type Translate } from '../../../kit/language/phrase.ts';
import type { Example } from '../editor-card.tsx';

const SUMMARY_CHARS = 40;

/** What steps refer to. */
export interface StepSurroundings {
  snippets: readonly Snippet[];
  settings: DefaultApps;
}

const OPEN_APP = { label: phrase('Open app'), icon: AppWindow };

const STEP_KINDS: Partial<Record<ActionStep['kind'], { label: string; icon: LucideIcon }>> = {
  launch: OPEN_APP,
  focus: OPEN_APP,
  url: { label: phrase('Open link'), icon: Link },
  keys: { label: phrase('Press keys'), icon: Keyboard },
  text: { label: phrase('Type text'), icon: Type },
  snippet: { label: phrase('Type a snippet'), icon: TextQuote },
  wait: { label: phrase('Wait'), icon: Timer },
};

export const commonApps = [
  'Notepad',
  'Calculator',
  'File Explorer',
  'Spotify',
  'WhatsApp',
  'Slack',
  'Microsoft Word',
  'Microsoft Excel',
  'Visual Studio Code',
];

function example(label: string, said: string, ...steps: ActionStep[]): Example<VoiceCommandDraft> {
  return { label, draft: { phrases: [said], steps, enabled: true } };
}

export const voiceCommandExamples = [
  example(phrase('Open my standup link'), phrase('open my standup link'), {
    kind: 'url',
    target: 'https://meet.google.com/',
  }),
  example(phrase('Search YouTube'), phrase('search YouTube for {text}'), {
    kind: 'url',
    target: `https://www.youtube.com/results?search_query=${TAIL_SLOT}`,
  }),
  example(phrase('Open my email'), phrase('open my email'), { kind: 'launch', target: '@mail' }),
  example(
    phrase('Quick note in Notepad'),
    phrase('quick note {text}'),
    { kind: 'launch', target: 'Notepad' },
    { kind: 'text', text: TAIL_SLOT },
  ),
];

export function emptyVoiceCommand(): VoiceCommandDraft {
  return { phrases: [], steps: [], enabled: true };
}

export function stepKindLabel(kind: ActionStep['kind']): string {
  return STEP_KINDS[kind]?.label ?? kind;
}

export function stepKindIcon(kind: ActionStep['kind']): LucideIcon {
  return STEP_KINDS[kind]?.icon ?? OPEN_APP.icon;
}

/** A new step of each kind that can be added here. */
export function paletteSteps([firstSnippet]: readonly Snippet[], opensApps: boolean): ActionStep[] {
  return [
    ...(opensApps ? [{ kind: 'launch' as const, target: '' }] : []),
    { kind: 'url', target: 'https://' },
    { kind: 'keys', combo: '' },
    { kind: 'text', text: '' },
    ...(firstSnippet ? [{ kind: 'snippet' as const, target: firstSnippet.id }] : []),
    { kind: 'wait', ms: DEFAULT_WAIT_MS },
  ];
}

/** `to` is a gap of the list as it is before the move. */
export function moveStep<Step>(steps: Step[], from: number, to: number): Step[] {
  const moved = steps[from];
  return moved === undefined ? steps : steps.toSpliced(from, 1).toSpliced(from < to ? to - 1 : to, 0, moved);
}

export function stepSummary(
  step: ActionStep,
  { snippets, settings }: StepSurroundings,
  t: Translate,
): string {
  const { target = '', combo = '', repeat = 1, text = '', ms = 0 } = step;
  switch (step.kind) {
    case 'launch':
    case 'focus': {
      const slot = appSlotOf(target);
      return slot
        ? `${t(APP_SLOT_LABELS[slot])} (${defaultAppLabel(slot, settings)})`
        : t('Open {app}', { app: target });
    }
    case 'url':
      return target.replace(/^https?:\/\/(?:www\.)?/i, '');
    case 'keys':
      return keyComboLabel(combo) + (repeat > 1 ? ` ×${repeat}` : '');
    case 'text':
      return t('Type “{text}”', { text: cutText(text, SUMMARY_CHARS) });
    case 'wait':
      return t('Wait {ms} ms', { ms });
    case 'snippet':
      return t('Snippet “{name}”', {
        name: snippets.find(({ id }) => id === target)?.triggerPhrase ?? t('deleted'),
      });
    default:
      return step.kind;
  }
}
