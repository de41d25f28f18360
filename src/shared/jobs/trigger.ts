// What a job, an automation or a handed-off run waits for: the record, its reader, and its name in words.
import { NO_MODEL } from '../agent/tasks/run-answer.ts';
import { asTrimmed, isRecord, type UnknownRecord } from '../basics/records.ts';
import { hourMinute, localDayKey } from '../basics/time.ts';
import { asSaid, fillPlaceholders, readSayable, type Said, said, type Sayable } from '../language/said.ts';
import { cutText } from '../text/cut.ts';
import { isWebLink } from '../text/web-link.ts';

const TRIGGER_KINDS = ['time', 'file', 'page', 'email-reply', 'notification', 'answer'] as const;
type TriggerKind = (typeof TRIGGER_KINDS)[number];

export type Trigger =
  /** `forModel` is why the language model did not answer, in a sentence for the user. It is asked again then. */
  | { kind: 'time'; at: number; forModel?: Sayable }
  /** With `change` it waits for a write, and `baseline` is the file's stamp when the watch began. */
  | { kind: 'file'; path: string; change?: true; baseline?: string }
  /** `baseline` is the hash of the page's text when the watch began. */
  | { kind: 'page'; url: string; baseline?: string; match?: string }
  /** `baseline` is when the watch began, so that an answer counts that came while the program was closed. */
  | { kind: 'email-reply'; thread: string; from?: string; baseline?: string }
  | { kind: 'notification'; app?: string; match?: string }
  | { kind: 'answer'; questionId: string };

export type TriggerOf<Kind extends TriggerKind> = Extract<Trigger, { kind: Kind }>;

const FIELD_CHARS = {
  path: 1000,
  url: 1000,
  baseline: 80,
  match: 200,
  thread: 300,
  from: 200,
  app: 120,
  questionId: 80,
};

const MOMENT: Intl.DateTimeFormatOptions = {
  weekday: 'short',
  day: 'numeric',
  month: 'short',
  hour: '2-digit',
  minute: '2-digit',
};

/** Without one, "tomorrow 9" reads as a day in 2001. */
const YEAR = /(?<!\d)(?:19|2\d)\d\d(?!\d)/;

function readTime({ at, forModel }: UnknownRecord, now: number): Trigger | null {
  const text = asTrimmed(at);
  const moment = typeof at === 'number' ? at : YEAR.test(text) ? Date.parse(text) : NaN;
  if (!Number.isFinite(moment)) return null;
  // Older versions stored no reason.
  const why = forModel === true ? NO_MODEL : readSayable(forModel);
  return { kind: 'time', at: moment > 0 ? moment : now, ...(why && { forModel: why }) };
}

/** Null for anything that cannot be watched. */
export function readTrigger(value: unknown, now = Date.now()): Trigger | null {
  if (!isRecord(value)) return null;
  const text = (field: keyof typeof FIELD_CHARS) => cutText(asTrimmed(value[field]), FIELD_CHARS[field]);
  const optional = (field: keyof typeof FIELD_CHARS) => (text(field) ? { [field]: text(field) } : {});
  const { kind } = value;
  switch (kind) {
    case 'time':
      return readTime(value, now);
    case 'file':
      if (!text('path')) return null;
      return value.change === true
        ? { kind, path: text('path'), change: true, ...optional('baseline') }
        : { kind, path: text('path') };
    case 'page':
      if (!isWebLink(text('url'))) return null;
      return { kind, url: text('url'), ...optional('baseline'), ...optional('match') };
    case 'email-reply':
      return text('thread')
        ? { kind, thread: text('thread'), ...optional('from'), ...optional('baseline') }
        : null;
    case 'notification':
      return text('app') || text('match') ? { kind, ...optional('app'), ...optional('match') } : null;
    case 'answer':
      return text('questionId') ? { kind, questionId: text('questionId') } : null;
    default:
      return null;
  }
}

/** A copy that has not begun to be watched. */
export function withoutBaseline(trigger: Trigger): Trigger {
  const copy = { ...trigger };
  if ('baseline' in copy) delete copy.baseline;
  return copy;
}

/** Its parts are said, so that whoever shows them writes them in the form of the language. */
function saidMoment(at: Date): Said {
  return said('{date} at {time}', { date: said(localDayKey(at)), time: said(hourMinute(at)) });
}

/** Reads on after "waiting on" and "waits for". */
export function saidTrigger(trigger: Trigger, momentOf: (at: Date) => string | Said = saidMoment): Said {
  switch (trigger.kind) {
    case 'time': {
      const moment = momentOf(new Date(trigger.at));
      return trigger.forModel
        ? said('the language model, which is asked again {moment}. {why}', {
            moment,
            why: asSaid(trigger.forModel),
          })
        : said('the time — {moment}', { moment });
    }
    case 'file': {
      const { path, change } = trigger;
      return change ? said('a change to {path}', { path }) : said('a file to appear at {path}', { path });
    }
    case 'page': {
      const { url, match } = trigger;
      return match ? said('{url} to show "{match}"', { url, match }) : said('{url} to change', { url });
    }
    case 'email-reply': {
      const { thread, from } = trigger;
      return from
        ? said('a reply on "{thread}" from {from}', { thread, from })
        : said('a reply on "{thread}"', { thread });
    }
    case 'notification': {
      const { app, match } = trigger;
      const named = app ? said('a {app} notification', { app }) : said('a notification');
      return match ? said('{notification} mentioning "{match}"', { notification: named, match }) : named;
    }
    default:
      return said('your answer');
  }
}

/** The same for the model and the log. */
export function describeTrigger(trigger: Trigger): string {
  return fillPlaceholders(saidTrigger(trigger, (at) => at.toLocaleString('en-GB', MOMENT)));
}

/** Reads on after "every time". */
export function saidEvent(trigger: Trigger): Said {
  switch (trigger.kind) {
    case 'file': {
      const { path, change } = trigger;
      return change ? said('{path} changes', { path }) : said('a file appears at {path}', { path });
    }
    case 'page': {
      const { url, match } = trigger;
      return match ? said('{url} shows "{match}"', { url, match }) : said('{url} changes', { url });
    }
    case 'email-reply':
    case 'notification':
      return said('{message} comes in', { message: saidTrigger(trigger) });
    default:
      return saidTrigger(trigger);
  }
}

export function describeEvent(trigger: Trigger): string {
  return fillPlaceholders(saidEvent(trigger));
}
