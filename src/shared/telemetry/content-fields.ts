// Which fields of an event are the user's own words. Listeners inside the program see them; no stored line has them.
import { asRecord, isOneOf, type UnknownRecord } from '../basics/records.ts';
import { isEventType, type EventField, type EventType } from './event-schema.ts';

export const CONTENT_FIELDS: { readonly [Type in EventType]?: readonly EventField<Type>[] } = {
  'dictation.completed': ['transcript', 'cleaned'],
  'dictation.edited': ['before', 'after'],
  'action.matched': ['transcript', 'plan', 'result'],
  'agent.run': ['task', 'criteria'],
  'agent.step': ['args', 'observation', 'proof'],
  'agent.limit': ['question', 'answer'],
  'job.planned': ['sentence', 'criteria', 'milestones'],
  'job.milestone': ['proof'],
  'job.finished': ['proof'],
  'memory.saved': ['content'],
  'memory.recalled': ['query'],
  'device.state': ['activeApp'],
  'settings.changed': ['snapshot'],
  error: ['message', 'stack'],
  'meeting.wrap': ['transcript', 'wrap'],
  'note.saved': ['text'],
  'reminder.set': ['text'],
  'routine.saved': ['label', 'schedule'],
  'chat.turn': ['text'],
};

/** The user wrote this text in order to send it. */
export const EXEMPT_TYPES: readonly EventType[] = ['feedback.sent'];

/** A field whose name holds one of these is content, unless `NOT_CONTENT` clears it. A test holds the tables to that. */
export const TEXTY = new RegExp(
  [
    'text',
    'transcript',
    'cleaned',
    'query',
    'message',
    'stack',
    'content',
    'sentence',
    'question',
    'answer',
    'task',
    'label',
    'before',
    'after',
    'args',
    'observation',
    'proof',
    'plan',
    'result',
    'wrap',
    'snapshot',
    'criteria',
    'activeapp',
    'schedule',
    'milestones',
  ].join('|'),
  'i',
);

export const NOT_CONTENT: readonly string[] = [
  'mode',
  'intentKind',
  'format',
  'surfaceKind',
  'appContext',
  'rule',
  'kind',
  'where',
  'code',
  'source',
  'trigger',
  'reason',
  'outcome',
  'tool',
  'feature',
  'language',
  'languages',
  'uiLanguage',
  'model',
  'keys',
  'bindings',
  'milestone',
  'slide',
  'wordsBefore',
  'wordsAfter',
  'milestonesProved',
  'milestonesTotal',
  'questions',
];

function contentFieldsOf(type: string): readonly string[] {
  return isEventType(type) && !isOneOf(type, EXEMPT_TYPES) ? (CONTENT_FIELDS[type] ?? []) : [];
}

export function stripContent(type: string, payload: unknown): UnknownRecord {
  const content = contentFieldsOf(type);
  return Object.fromEntries(Object.entries(asRecord(payload)).filter(([field]) => !content.includes(field)));
}
