// Reading what the model asks of the automation tool. Where a reader gives a text, that is its reason to refuse.
import { type KeptWords, textsOf } from '../../../../shared/agent/tool-facts.ts';
import type { StepPhrase } from '../../../../shared/agent/step-texts.ts';
import { isOneOf, isRecord, toText, type UnknownRecord } from '../../../../shared/basics/records.ts';
import {
  describeEvent,
  readTrigger,
  type Trigger,
  type TriggerOf,
  withoutBaseline,
} from '../../../../shared/jobs/trigger.ts';
import { searchFor, searchForm } from '../../../../shared/language/search.ts';
import { isDemoTask } from '../../../../shared/onboarding/demo-jobs.ts';
import { shortId } from '../../../agent/loop/channels.ts';
import { placeOf } from '../../../agent/safety/place-names.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { oneLine } from '../record/text.ts';
import { isFolder } from '../triggers/environment.ts';
import { type Automation, type AutomationChange, isListed } from './automation.ts';

const AUTOMATION_ACTIONS = ['list', 'create', 'update', 'pause', 'resume', 'delete', 'undo'] as const;
const AUTOMATION_TRIGGERS = ['notification', 'file', 'page', 'email-reply'];

const OTHER_ACTION_WORDS = new Map([
  ['add', 'create'],
  ['new', 'create'],
  ['make', 'create'],
  ['edit', 'update'],
  ['change', 'update'],
  ['remove', 'delete'],
  ['stop', 'pause'],
  ['off', 'pause'],
  ['on', 'resume'],
  ['show', 'list'],
]);

const ACTION_CHARS = 20;
const REFERENCE_CHARS = 200;
const MIN_TASK_CHARS = 4;
const MAX_TASK_CHARS = 400;

const PROMPT_PLACEHOLDER = /<<\s*dorvane:/i;
const ID_PREFIX = /^[\w-]{4,}$/;

const GIVE_A_TRIGGER = String.raw`Give "when" as a trigger: { "kind": "notification", "app": "WhatsApp", "match": "Dalrin" }, { "kind": "file", "path": "D:\\exports", "change": true }, { "kind": "page", "url": "https://…", "match": "In stock" } or { "kind": "email-reply", "thread": "its subject" }.`;

export type AutomationRequest =
  | { action: 'list' }
  | { action: 'undo' }
  | { action: 'create'; when: Trigger; then: string; writes: string[] }
  | ({ action: 'update'; ref: string } & AutomationChange)
  | { action: 'pause' | 'resume' | 'delete'; ref: string };

const isGiven = (value: unknown) => value !== undefined && value !== null;

/** A folder is there already, so what counts is that something in it changes. */
function readFileTrigger(trigger: TriggerOf<'file'>): Trigger | string {
  const { path } = trigger;
  if (path.includes('*'))
    return `"${path}" names no single file, so it would never fire. Watch the folder: give its path, without "*", and "change": true. Say in "then" which files count.`;
  return withoutBaseline(isFolder(path) ? { ...trigger, change: true } : trigger);
}

function readAutomationTrigger(raw: unknown, now: number): Trigger | string {
  if (!isRecord(raw)) return GIVE_A_TRIGGER;
  if (raw.kind === 'time')
    return 'An automation fires every time something happens, and a time happens once. For "every day at 9" or "tomorrow at 3" use task.schedule.';
  if (raw.kind === 'answer') return 'An answer belongs to one job, not to an automation.';
  const trigger = readTrigger(raw, now);
  if (trigger?.kind === 'file') return readFileTrigger(trigger);
  if (trigger) return withoutBaseline(trigger);
  return raw.kind === 'notification'
    ? 'A notification trigger needs "app" or "match" (or both): one with neither would fire on every notification, a battery warning included.'
    : `That trigger is not complete. Kinds: ${AUTOMATION_TRIGGERS.join(', ')}.`;
}

function taskFault(task: string): string | null {
  if (task.length < MIN_TASK_CHARS)
    return 'Say what to do each time in "then", as you would ask the agent ("draft a reply to Dalrin and show it to me").';
  if (task.length > MAX_TASK_CHARS)
    return `"then" is at most ${MAX_TASK_CHARS} characters. Keep it to the instruction; the run works out the rest.`;
  if (isDemoTask(task)) return 'That is the onboarding demo, which only runs from its own button.';
  return PROMPT_PLACEHOLDER.test(task) ? 'That text cannot be an automation.' : null;
}

function readAutomationTask(raw: unknown): string | { error: string } {
  const task = oneLine(toText(raw), Infinity);
  const error = taskFault(task);
  return error ? { error } : task;
}

/** As the card of the set-up lists them. */
export function filesToWrite({ writes }: UnknownRecord): string[] {
  return textsOf(writes).map(resolvePath).filter(Boolean);
}

/** For the card that asks about an automation: what sets it off. */
export function eventPhrase(when: unknown): StepPhrase | undefined {
  const trigger = readTrigger(when, Date.now());
  switch (trigger?.kind) {
    case 'file': {
      const values = { path: placeOf(trigger.path) };
      if (isFolder(resolvePath(trigger.path)))
        return { text: 'every time a file in {path} is new or changed', values };
      return {
        text: trigger.change ? 'every time {path} changes' : 'every time a file appears at {path}',
        values,
      };
    }
    case 'page':
      return { text: 'every time the page {url} changes', values: { url: trigger.url } };
    case 'notification': {
      const values = { what: [trigger.app, trigger.match].filter(Boolean).join(', ') };
      return { text: 'every time a notification comes in: {what}', values };
    }
    case 'email-reply':
      return { text: 'every time somebody answers that mail' };
    default:
      return undefined;
  }
}

/** What an automation will do by itself, where a call makes or changes one. */
export function keptByAutomation(args: UnknownRecord, all: readonly Automation[]): KeptWords[] {
  const after = toText(args.then ?? args.task ?? args.do);
  if (!after) return [];
  const changed = resolveNamed(namedAutomations(all), toText(args.id ?? args.automation ?? args.which));
  const when = eventPhrase(args.when ?? args.trigger);
  const before = typeof changed === 'object' ? changed.does : undefined;
  return [{ after, byItself: true, ...(when && { when }), ...(before && { before }) }];
}

function readCreate(args: UnknownRecord, now: number): AutomationRequest | string {
  const when = readAutomationTrigger(args.when ?? args.trigger, now);
  if (typeof when === 'string') return when;
  const then = readAutomationTask(args.then ?? args.task ?? args.do);
  return typeof then === 'string' ? { action: 'create', when, then, writes: filesToWrite(args) } : then.error;
}

function readUpdate(args: UnknownRecord, ref: string, now: number): AutomationRequest | string {
  const [rawTrigger, rawTask] = [args.when ?? args.trigger, args.then ?? args.task];
  const when = isGiven(rawTrigger) ? readAutomationTrigger(rawTrigger, now) : undefined;
  const then = isGiven(rawTask) ? readAutomationTask(rawTask) : undefined;
  if (!when && !then) return 'Give the new "when", the new "then", or both.';
  if (typeof when === 'string') return when;
  if (typeof then === 'object') return then.error;
  // What was allowed for the old task is not allowed for another.
  return { action: 'update', ref, when, then, ...(then && { writes: filesToWrite(args) }) };
}

export function readAutomationRequest(args: UnknownRecord, now: number): AutomationRequest | string {
  const implied = isGiven(args.when) || isGiven(args.then) ? 'create' : 'list';
  const word = oneLine(toText(args.action), ACTION_CHARS).toLowerCase() || implied;
  const action = OTHER_ACTION_WORDS.get(word) ?? word;
  if (!isOneOf(action, AUTOMATION_ACTIONS)) return `action is one of: ${AUTOMATION_ACTIONS.join(', ')}.`;
  if (action === 'list' || action === 'undo') return { action };
  if (action === 'create') return readCreate(args, now);
  const ref = oneLine(toText(args.id ?? args.automation ?? args.which), REFERENCE_CHARS);
  if (!ref) return 'Say which automation in "id" (its id from action "list", or words from what it does).';
  return action === 'update' ? readUpdate(args, ref, now) : { action, ref };
}

/** What a call pauses or deletes, as it names it. Empty for every other call. */
export function endedBy(args: UnknownRecord): string {
  const request = readAutomationRequest(args, Date.now());
  const ends = typeof request === 'object' && (request.action === 'pause' || request.action === 'delete');
  return ends ? request.ref : '';
}

/** What a call can name. */
export interface Named {
  id: string;
  does: string;
  when: string;
}

function matchingWords<Item extends Named>(listed: readonly Item[], ref: string): Item[] {
  const wanted = searchFor(ref.replace(/(?<!\S)\S(?!\S)/g, ' '));
  // No word at all would match everything, and delete the only automation there is.
  if (wanted.words.length === 0) return [];
  return listed.filter(({ when, does }) => wanted.isIn(searchForm(`${does} ${when}`)));
}

/** By its id, the beginning of its id, or words from it. */
export function resolveNamed<Item extends Named>(listed: readonly Item[], ref: string): Item | string {
  if (!ref) return 'Which automation?';
  const byWords = matchingWords(listed, ref);
  const byId = listed.filter(({ id }) => id === ref);
  const byPrefix = listed.filter(({ id }) => ID_PREFIX.test(ref) && id.startsWith(ref));
  const found = [byId, byPrefix, byWords].find(({ length }) => length === 1)?.[0];
  if (found) return found;
  if (byWords.length > 1) {
    const choices = byWords.map(({ id, does }) => `${shortId(id)} (${does})`).join('; ');
    return `"${ref}" matches ${byWords.length} automations: ${choices}. Say which by its id.`;
  }
  return listed.length > 0
    ? `No automation matches "${ref}". Use action "list" to see them.`
    : 'There are no automations yet.';
}

export function namedAutomations(all: readonly Automation[]) {
  return all.filter(isListed).map((automation) => ({
    id: automation.id,
    does: automation.then,
    when: describeEvent(automation.when),
    automation,
  }));
}
