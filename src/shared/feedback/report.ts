// What a feedback report may hold, from the Help form and from the feedback card.
import { asRecord, asStrings, asTrimmed, isOneOf, oneOf } from '../basics/records.ts';
import { EVENT_SCHEMA } from '../telemetry/event-schema.ts';
import { cutText } from '../text/cut.ts';

export const FEEDBACK_MAX_CHARS = 4000;

export const FEEDBACK_KINDS = ['bug', 'run-wrong', 'dictation', 'feature', 'idea'] as const;
export type FeedbackKind = (typeof FEEDBACK_KINDS)[number];

export const FEEDBACK_LABELS: Readonly<Record<FeedbackKind, string>> = {
  bug: 'Something broke',
  'run-wrong': 'A job went wrong',
  dictation: 'Dictation got it wrong',
  feature: 'I wish it could',
  idea: 'An idea',
};

export const FEEDBACK_TAGS = ['problem', 'idea', 'love'] as const;
export type FeedbackTag = (typeof FEEDBACK_TAGS)[number];

/** The program chooses the first five itself. */
const FEEDBACK_TRIGGERS = [
  'dictation-10',
  'first-agent',
  'run-failed',
  'run-stopped',
  'periodic',
  'manual',
  'voice',
  'help',
] as const;
export type FeedbackTrigger = (typeof FEEDBACK_TRIGGERS)[number];

const FEEDBACK_FEATURES = ['dictation', 'agent', 'meeting', 'notes', 'read', 'settings'] as const;
export type FeedbackFeature = (typeof FEEDBACK_FEATURES)[number];

const FEEDBACK_CARD_FIELDS = EVENT_SCHEMA['feedback.sent'];

const MAX_FAILURE_CODES = 8;
const OS_CHARS = 40;
const RUN_ID = /^[\w.:-]{1,80}$/;
const APP_VERSION = /^\d+\.\d+\.\d+(?:[-+][A-Za-z0-9.-]{1,20})?$/;
const OS_AND_RELEASE = /^[a-z0-9]+(?: \d[A-Za-z0-9.-]*)?$/;
const LANGUAGE = /^[a-z]{2}$/;
const FAILURE_CODE = /^[a-z0-9][a-z0-9._-]{0,63}:[a-z0-9_]{1,40}$/;
const SHOT_ID = /^[\w-]{8,64}$/;

type Checked<Payload> = { ok: true; payload: Payload } | { ok: false; error: string };

export interface CardContext {
  appVersion?: string;
  os?: string;
  uiLanguage?: string;
  feature?: string;
  runOutcome?: string;
  failureCodes?: readonly string[];
}

export type CardReport = { [Field in (typeof FEEDBACK_CARD_FIELDS)[number]]?: string | string[] };

function reportText(value: unknown): string {
  return cutText(asTrimmed(value), FEEDBACK_MAX_CHARS);
}

function matching(value: unknown, pattern: RegExp): string | undefined {
  return typeof value === 'string' && pattern.test(value) ? value : undefined;
}

export function isRunTrigger(trigger: FeedbackTrigger): boolean {
  return trigger === 'run-failed' || trigger === 'run-stopped';
}

export function feedbackPayload(
  form: unknown,
): Checked<{ kind: FeedbackKind; text: string; runId?: string }> {
  const given = asRecord(form);
  const { kind } = given;
  if (!isOneOf(kind, FEEDBACK_KINDS)) return { ok: false, error: 'Pick what kind of feedback this is.' };
  const text = reportText(given.text);
  const runId = matching(given.runId, RUN_ID);
  if (!text && !(kind === 'run-wrong' && runId)) return { ok: false, error: 'Say what happened first.' };
  return { ok: true, payload: { kind, text, ...(runId && { runId }) } };
}

function kindForTag(tag: FeedbackTag | null, trigger: FeedbackTrigger, hasRunId: boolean): string {
  if (tag === 'problem') return hasRunId && isRunTrigger(trigger) ? 'run-wrong' : 'bug';
  if (tag === 'love') return 'praise';
  return tag ?? 'general';
}

/** Love needs no words, and neither does a problem with a run that the report names. */
export function saysSomething(text: string, tag: FeedbackTag | null, isAboutRun: boolean): boolean {
  return text.trim() !== '' || tag === 'love' || (tag === 'problem' && isAboutRun);
}

function runFields(context: CardContext): CardReport {
  const runOutcome = oneOf(context.runOutcome, ['failed', 'stopped'], null);
  const codes = new Set(asStrings(context.failureCodes).filter((code) => FAILURE_CODE.test(code)));
  return {
    ...(runOutcome && { runOutcome }),
    ...(codes.size > 0 && { failureCodes: [...codes].slice(0, MAX_FAILURE_CODES) }),
  };
}

export function feedbackCardPayload(submission: unknown, context: CardContext): Checked<CardReport> {
  const given = asRecord(submission);
  const tag = oneOf(given.tag, FEEDBACK_TAGS, null);
  const trigger = oneOf(given.trigger, FEEDBACK_TRIGGERS, 'manual');
  const text = reportText(given.text);
  const runId = isRunTrigger(trigger) ? matching(given.runId, RUN_ID) : undefined;
  if (!saysSomething(text, tag, Boolean(runId)))
    return { ok: false, error: 'Say or type a few words first.' };

  const feature = oneOf(context.feature, FEEDBACK_FEATURES, null);
  const shotId = matching(given.shotId, SHOT_ID);
  const payload = {
    kind: kindForTag(tag, trigger, Boolean(runId)),
    text,
    trigger,
    appVersion: matching(context.appVersion, APP_VERSION) ?? 'unknown',
    os: matching(context.os?.trim().slice(0, OS_CHARS), OS_AND_RELEASE) ?? 'unknown',
    uiLanguage: matching(context.uiLanguage, LANGUAGE) ?? 'en',
    ...(tag && { tag }),
    ...(runId && { runId }),
    ...(feature && { feature }),
    ...(isRunTrigger(trigger) && runFields(context)),
    ...(shotId && { shotId }),
  };
  return { ok: true, payload };
}
