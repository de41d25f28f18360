// The limits of a team's named agent, and how the model is told of them.
import { asRecord, asStrings } from '../../basics/records.ts';
import { quotedList } from '../../text/strings.ts';

const MAX_NAMES = 40;
const MAX_NAME_CHARS = 80;

export interface AgentScopes {
  /** The names of the document folders that it may use. */
  folders: string[];
  /** The connected apps that it may use, in lower case. */
  apps: string[];
  /** It may open files anywhere. */
  files: boolean;
  browser: boolean;
}

export function cleanScopes(value: unknown): AgentScopes {
  const { folders, apps, files, browser } = asRecord(value);
  return {
    folders: cleanNames(folders),
    apps: cleanNames(apps).map((app) => app.toLowerCase()),
    files: files === true,
    browser: browser !== false,
  };
}

function cleanNames(value: unknown): string[] {
  const names = asStrings(value).map((name) => name.trim().slice(0, MAX_NAME_CHARS));
  return names.filter(Boolean).slice(0, MAX_NAMES);
}

export function scopeLine({ folders, apps, files, browser }: AgentScopes): string {
  const sentences = [
    folders.length > 0
      ? `Use only these folders: ${quotedList(folders)}.`
      : 'Use no client or project folders.',
    apps.length > 0 ? `Use only these connected apps: ${apps.join(', ')}.` : 'Use no connected apps.',
  ];
  if (!files) sentences.push('Do not open files outside those folders.');
  if (!browser) sentences.push('Do not use the browser.');
  return sentences.join(' ');
}
