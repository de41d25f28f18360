// What kind of place the user is writing in, from the program, its title and the focused field.
import type { FocusContext } from '../../../shared/focus/focus-context.ts';
import { programKind } from '../../../shared/focus/programs.ts';
import type { SurfaceKind } from '../../../shared/text/format-mode.ts';

const BY_PAGE_TITLE: readonly (readonly [SurfaceKind, readonly string[]])[] = [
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
  const program = programKind(focus.process);
  const showsPage = program === 'browser';
  if (program && !showsPage) return program;
  const page = showsPage && BY_PAGE_TITLE.find(([, words]) => mentions(focus.title, words));
  if (page) return page[0];
  if (focus.singleLine && mentions(focus.fieldName, LITERAL_FIELD_HINTS)) return 'search';
  return program ?? 'unknown';
}
