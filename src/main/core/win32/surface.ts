// What kind of place the user is writing in, from the program, its title and the focused field.
import type { FocusContext } from '../../../shared/focus/focus-context.ts';
import { isBrowser, isCodeEditor, isTerminal } from '../../../shared/focus/programs.ts';
import type { SurfaceKind } from '../../../shared/text/format-mode.ts';

type Rules = readonly (readonly [SurfaceKind, readonly string[]])[];

const CHAT_APPS = ['slack', 'discord', 'teams', 'ms-teams', 'whatsapp', 'telegram', 'signal', 'zoom'];
const EMAIL_APPS = ['outlook', 'thunderbird', 'mailspring', 'em client'];
const NOTES_APPS = ['notion', 'obsidian', 'onenote', 'evernote', 'logseq', 'bear', 'typora', 'winword'];
const FILE_APPS = ['explorer'];

const BY_PROCESS: Rules = [
  ['chat', CHAT_APPS],
  ['email', EMAIL_APPS],
  ['notes', NOTES_APPS],
  ['files', FILE_APPS],
];

const BY_PAGE_TITLE: Rules = [
  ['email', ['gmail', 'outlook', 'mail', 'compose']],
  ['notes', ['notion', 'obsidian', 'docs.google']],
  ['code', ['github', 'gitlab', 'stackblitz', 'codesandbox', 'replit']],
  ['chat', ['slack', 'discord', 'teams', 'messenger', 'whatsapp']],
];

/** A one-line field named like this wants the words as spoken, not a sentence. */
const LITERAL_FIELD_HINTS = [
  'file name',
  'filename',
  'name',
  'rename',
  'save as',
  'folder name',
  'address',
  'url',
  'search',
  'path',
  'location',
  'title',
];

function mentions(text: string, words: readonly string[]): boolean {
  const lower = text.toLowerCase();
  return words.some((word) => lower.includes(word));
}

export function classifySurface(
  focus: Pick<FocusContext, 'process' | 'title' | 'fieldName' | 'singleLine'>,
): SurfaceKind {
  const process = focus.process.toLowerCase();
  if (isCodeEditor(process)) return 'code';
  if (isTerminal(process)) return 'terminal';
  const showsPage = isBrowser(process);
  const rule = showsPage
    ? BY_PAGE_TITLE.find(([, words]) => mentions(focus.title, words))
    : BY_PROCESS.find(([, apps]) => apps.includes(process));
  if (rule) return rule[0];
  if (focus.singleLine && mentions(focus.fieldName, LITERAL_FIELD_HINTS)) return 'search';
  return showsPage ? 'browser' : 'unknown';
}
