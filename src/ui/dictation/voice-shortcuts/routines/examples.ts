// The routines to start from.
import type { RoutineDraft } from '../../../../shared/commands/voice-shortcuts.ts';
import { phrase } from '../../../kit/language/phrase.ts';
import type { Example } from '../editor-card.tsx';
import { scheduleFor } from './schedule-choices.ts';

export function emptyAgentRoutine(): RoutineDraft {
  return { phrases: [], instruction: '', apps: [], askFirst: true, schedule: null, enabled: true };
}

function example(label: string, draft: Partial<RoutineDraft>): Example<RoutineDraft> {
  return { label, draft: { ...emptyAgentRoutine(), ...draft } };
}

export const agentRoutineExamples = [
  example(phrase("Send today's summary"), {
    phrases: [phrase("send today's summary")],
    instruction: phrase('Write a short summary of what I worked on today and send it to #team on Slack.'),
    apps: ['Slack'],
  }),
  example(phrase('Message the team'), {
    phrases: [phrase('message the team {text}')],
    instruction: phrase('Send this to #team on Slack: {text}'),
    apps: ['Slack'],
  }),
  example(phrase('Start my meeting'), {
    phrases: [phrase('start my meeting')],
    instruction: phrase('Start taking meeting notes, then open my meeting notes doc in Google Docs.'),
    apps: ['Meeting notes', 'Google Docs'],
    askFirst: false,
  }),
  example(phrase('Plan my day'), {
    phrases: [phrase('plan my day')],
    instruction: phrase(
      'Look at my calendar for today and my unread email, and tell me what needs doing first.',
    ),
    apps: ['Google Calendar', 'Gmail'],
    askFirst: false,
    schedule: scheduleFor('weekdays', null),
  }),
];
