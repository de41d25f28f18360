// Puts a step of an older shortcut into words, for the instruction of the routine that replaces it.
import {
  asNumber,
  asRecord,
  asString,
  asTrimmed,
  toText,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { TAIL_SLOT } from '../../../../shared/commands/voice-shortcuts.ts';
import type { Snippet } from '../../../../shared/data/app-data.ts';
import { upperFirst } from '../../../../shared/text/strings.ts';

export interface StepWords {
  line?: string;
  app?: string;
  /** Why such a step needs the agent. */
  reason?: string;
  /** The words may not say all that the step did. */
  inexact?: boolean;
}

const SERVICE_NAMES = new Map(
  Object.entries({
    slack: 'Slack',
    gmail: 'Gmail',
    calendar: 'Google Calendar',
    gcal: 'Google Calendar',
    docs: 'Google Docs',
    sheets: 'Google Sheets',
    drive: 'Google Drive',
    notion: 'Notion',
    notes: 'Notes',
    outlook: 'Outlook',
    teams: 'Microsoft Teams',
    whatsapp: 'WhatsApp',
    telegram: 'Telegram',
    discord: 'Discord',
    asana: 'Asana',
    linear: 'Linear',
    trello: 'Trello',
    todoist: 'Todoist',
    github: 'GitHub',
  }),
);

function serviceOf(tool: string): string {
  const [family = ''] = tool.toLowerCase().split('.');
  return SERVICE_NAMES.get(family) ?? (upperFirst(family) || 'a connected service');
}

function toolWords(step: UnknownRecord): StepWords {
  const app = serviceOf(asString(step.tool));
  const { action, ...args } = asRecord(step.toolArgs);
  const text = toText(args.text);
  const recipient = [args.channel, args.to, args.user, args.chat].map(toText).find(Boolean);
  if (action === 'send' && (text || recipient)) {
    const line = `Send ${text ? `“${text}”` : 'a message'}${recipient ? ` to ${recipient}` : ''} on ${app}.`;
    return { line, app, reason: 'sends a message' };
  }
  const named = Object.entries(args).map(
    ([name, value]) => `${name} “${asString(value, JSON.stringify(value))}”`,
  );
  const line = `In ${app}: ${toText(action) || 'do this'}${named.length > 0 ? ` with ${named.join(', ')}` : ''}.`;
  return { line, app, reason: `uses ${app}`, inexact: true };
}

function keysLine(step: UnknownRecord): string {
  const keys = asString(step.combo).split('+').map(upperFirst).join('+');
  const repeat = asNumber(step.repeat, 1);
  return repeat > 1 ? `Press ${keys} ${repeat} times.` : `Press ${keys}.`;
}

function stepWords(step: UnknownRecord, snippets: readonly Snippet[]): StepWords {
  const target = asTrimmed(step.target);
  const text = asString(step.text);
  switch (step.kind) {
    case 'launch':
    case 'focus':
      return target ? { line: `Open ${target}.` } : {};
    case 'url':
      return { line: `Open ${target}.`, app: 'Browser' };
    case 'keys':
      return { line: keysLine(step) };
    case 'text':
      return { line: `Type: ${text}` };
    case 'wait':
      return {};
    case 'snippet': {
      const snippet = snippets.find(({ id }) => id === target);
      return snippet ? { line: `Type my snippet “${snippet.triggerPhrase}”.` } : { inexact: true };
    }
    case 'clipboard':
      return { line: `Copy this to the clipboard: ${text}`, reason: 'copies to the clipboard' };
    case 'note':
      return {
        line: text.trim() ? `Save a note: ${text}` : `Save a note of ${TAIL_SLOT}`,
        app: 'Notes',
        reason: 'saves a note',
      };
    case 'meet': {
      const line = target === 'stop' ? 'Stop taking meeting notes.' : 'Start taking meeting notes.';
      return { line, app: 'Meeting notes', reason: 'takes meeting notes' };
    }
    case 'tool':
      return toolWords(step);
    default:
      return { inexact: true };
  }
}

/** A focus step and a launch step of the same app were one opening, and are said once. */
export function stepsInWords(steps: readonly UnknownRecord[], snippets: readonly Snippet[]): StepWords[] {
  let lastOpening: string | undefined;
  return steps.map((step) => {
    const words = stepWords(step, snippets);
    if (step.kind !== 'launch' && step.kind !== 'focus') return words;
    const isRepeat = words.line === lastOpening;
    lastOpening = words.line;
    return isRepeat ? {} : words;
  });
}
