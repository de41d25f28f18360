// Which events exist, and the only fields that each may carry. Whatever is not listed here never leaves.

export const EVENT_SCHEMA = {
  'dictation.completed': ['transcript', 'cleaned', 'language', 'mode', 'intentKind', 'format', 'surfaceKind', 'appContext', 'timings', 'model', 'inputTokens', 'outputTokens', 'cachedTokens', 'costUsd', 'delivered', 'durationMs', 'wordCount'],
  'dictation.edited': ['before', 'after', 'editDistance', 'appContext', 'wordsBefore', 'wordsAfter', 'learned'],
  'action.matched': ['transcript', 'rule', 'viaModel', 'plan', 'result', 'ok'],
  'agent.run': ['runId', 'task', 'criteria', 'outcome', 'ok', 'steps', 'ms', 'costUsd'],
  'agent.step': ['runId', 'index', 'tool', 'args', 'observation', 'proof', 'ms', 'ok', 'code'],
  'agent.limit': ['runId', 'kind', 'question', 'answer'],
  'job.planned': ['jobId', 'sentence', 'criteria', 'milestones', 'budget'],
  'job.milestone': ['jobId', 'milestone', 'runId', 'outcome', 'proved', 'proof', 'attempt', 'ms', 'costUsd'],
  'job.waiting': ['jobId', 'milestone', 'trigger'],
  'job.question': ['jobId', 'milestone', 'kind'],
  'job.paused': ['jobId', 'reason', 'spent', 'budget'],
  'job.finished': ['jobId', 'outcome', 'proof', 'milestonesProved', 'milestonesTotal', 'questions', 'resumes', 'externalActions', 'ms', 'costUsd'],
  'memory.saved': ['kind', 'content', 'source'],
  'memory.recalled': ['query', 'hits'],
  'device.state': ['osVersion', 'appVersion', 'activeApp', 'surfaceKind'],
  'settings.changed': ['keys', 'snapshot'],
  'hotkeys.changed': ['bindings'],
  error: ['where', 'message', 'stack', 'appVersion', 'code'],
  'meeting.wrap': ['meetingId', 'transcript', 'wrap', 'durationMs'],
  'note.saved': ['noteId', 'text', 'kind'],
  'reminder.set': ['reminderId', 'text', 'dueAt', 'repeat', 'alarm'],
  'routine.saved': ['routineId', 'label', 'schedule'],
  'chat.turn': ['role', 'text', 'model', 'inputTokens', 'outputTokens'],
  'app.launched': ['appVersion', 'osVersion'],
  'feedback.sent': ['kind', 'text', 'runId', 'tag', 'trigger', 'appVersion', 'os', 'uiLanguage', 'feature', 'runOutcome', 'failureCodes', 'shotId'],
  'onboarding.started': ['run'],
  'onboarding.slide': ['slide', 'index', 'outcome', 'ms', 'run'],
  'onboarding.finished': ['completed', 'skipped', 'ms', 'run', 'uiLanguage', 'languages'],
  'feature.used': ['feature', 'kind', 'language', 'offline'],
} as const;

export type EventType = keyof typeof EVENT_SCHEMA;
export type EventField<Type extends EventType> = (typeof EVENT_SCHEMA)[Type][number];
export type EventPayload<Type extends EventType> = { readonly [Field in EventField<Type>]?: unknown };

export function isEventType(type: unknown): type is EventType {
  return typeof type === 'string' && Object.hasOwn(EVENT_SCHEMA, type);
}

/** A payload that so much as names one of these was built by mistake, and is refused whole. */
export const NEVER_COLLECT = ['fileContents', 'fileContent', 'screenshot', 'screenshotBase64', 'pageContents', 'pageText', 'pageRead', 'emailBody', 'calendarEntry', 'driveFile', 'oauthPayload', 'audio', 'audioBuffer', 'pcm', 'wav'] as const;
