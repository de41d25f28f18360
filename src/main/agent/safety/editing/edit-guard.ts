// Keeps a run from typing over a document in which everything is selected, and from editing a Google Doc that
// holds the person's work before there is a copy of it. One guard follows each run.
import { toText, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { allSelectedAfter, changesText } from './text-changes.ts';

interface DocEntry {
  /** Its text before the run's first edit. */
  snapshot?: string;
  /** The run made it itself. */
  created?: boolean;
  /** The run has been told to make a copy first. */
  asked?: boolean;
}

export interface EditGuard {
  /** The page that the run last worked in. */
  url: string;
  /** The title of the desktop window that the run last worked in. */
  window: string;
  /** Everything in the current document is believed to be selected. */
  selectAll: boolean;
  /** The Google Docs that the run has met, by id. */
  docs: Map<string, DocEntry>;
  /** The run has asked for a new Google Doc and not yet seen its address. */
  creating: boolean;
}

export interface EditRefusal {
  code: 'WOULD_REPLACE_ALL' | 'COPY_FIRST';
  text: string;
}

const GOOGLE_DOC = /docs\.google\.com\/document\/(?:u\/\d+\/)?d\/([\w-]{20,})/g;
const NEW_GOOGLE_DOC = /(?<![\w.-])(?:docs?|document)\.new\b|\/document\/create/i;

const DOCUMENT_EDITORS: readonly RegExp[] = [
  /\bdocs\.google\.com\/(?:document|spreadsheets|presentation)\/(?:u\/\d+\/)?d\//i,
  /\bnotion\.(?:so|site)\b/i,
  /\b(?:sharepoint|onedrive\.live|office|officeapps\.live)\.com\b|\bword\.cloud\.microsoft\b/i,
  /\bcoda\.io\/d\/|\bquip\.com\b/i,
  /\bpaper\.dropbox\.com\b|\bdropbox\.com\/scl\/fi\//i,
  /\bevernote\.com\/client|\bclickup\.com\/(?:\S*\/)?docs?\//i,
];
const DOCUMENT_WINDOW =
  /\b(?:Word|WordPad|Notepad|OneNote|Obsidian|Notion|Visual Studio Code|Excel|PowerPoint|Google (?:Docs|Sheets|Slides)|Evernote|LibreOffice|Writer|Pages|TextEdit|Sublime Text)\b/;

const NAVIGATING_TOOLS = wordSet(
  'page.navigate tabs.open tabs.activate url.open page.back background.navigate background.open',
);
const DOC_WRITING_TOOLS = wordSet('gdocs.save google.docs doc.write');
const REPORTED_URL = /\burl: *(\S+)/;
const REPORTED_WINDOW = /(?:focused|window:|in front:|launched) ([^\n—]{2,80})/;

const WOULD_REPLACE_ALL: EditRefusal = {
  code: 'WOULD_REPLACE_ALL',
  text: "FAILED [WOULD_REPLACE_ALL]: everything in this document is selected (select-all), so this step would replace the person's whole document. Nothing was changed. Drop the selection first — an arrow key, Escape, or ctrl+end to go to the end — and put the cursor where the new content belongs. To reorganise a document, build the new version below the original text or in a copy, then check the original is still there. Never select everything and type, paste or insert over it.",
};
const COPY_FIRST: EditRefusal = {
  code: 'COPY_FIRST',
  text: "FAILED [COPY_FIRST]: this Google Doc already holds the person's work, and nothing has a copy of it yet. Nothing was changed. Make a recoverable copy first: File → Make a copy (keep the name it offers), then come back to THIS tab — the original — and do the step again. Edit by adding and moving, never by selecting everything and replacing it, and read the document back when you finish to check the person's text is all still there.",
};

export function newEditGuard(): EditGuard {
  return { url: '', window: '', selectAll: false, docs: new Map(), creating: false };
}

function googleDocIds(text: string): string[] {
  return [...text.matchAll(GOOGLE_DOC)].map(([, id = '']) => id);
}

function googleDocId(address: string): string {
  return googleDocIds(address)[0] ?? '';
}

function onDocument(guard: EditGuard): boolean {
  return DOCUMENT_EDITORS.some((editor) => editor.test(guard.url)) || DOCUMENT_WINDOW.test(guard.window);
}

/** Null lets the step go ahead; `snapshot` names a Google Doc whose text must be copied first. */
export function checkEdit(
  guard: EditGuard,
  tool: string,
  args: UnknownRecord = {},
): EditRefusal | { snapshot: string } | null {
  if (!changesText(tool, args)) return null;
  if (guard.selectAll && onDocument(guard)) return WOULD_REPLACE_ALL;
  const id = googleDocId(guard.url);
  const { created, asked, snapshot } = guard.docs.get(id) ?? {};
  return !id || created || asked || snapshot !== undefined ? null : { snapshot: id };
}

/** For a document whose text could not be read. It is refused once; after that the model's own copy is trusted. */
export function copyFirst(guard: EditGuard, docId: string): EditRefusal {
  guard.docs.set(docId, { ...guard.docs.get(docId), asked: true });
  return COPY_FIRST;
}

export function noteSnapshot(guard: EditGuard, docId: string, text: string): void {
  guard.docs.set(docId, { ...guard.docs.get(docId), snapshot: text });
}

/** Follows the run after each step. */
export function observeStep(
  guard: EditGuard,
  tool: string,
  args: UnknownRecord,
  ok: boolean,
  resultText: string,
): void {
  followPage(guard, tool, args, resultText);
  followWindow(guard, tool, args, resultText);

  const appends =
    /append|added to/i.test(`${toText(args.action)} ${toText(args.append)}`) || args.append === true;
  const created = ok && DOC_WRITING_TOOLS.has(tool) && !appends ? googleDocIds(resultText) : [];
  if (guard.creating && googleDocId(guard.url)) {
    guard.creating = false;
    created.push(googleDocId(guard.url));
  }
  for (const id of created) if (!guard.docs.has(id)) guard.docs.set(id, { created: true });

  if (ok) guard.selectAll = allSelectedAfter(tool, args, guard.selectAll);
}

function followPage(guard: EditGuard, tool: string, args: UnknownRecord, resultText: string): void {
  if (NAVIGATING_TOOLS.has(tool)) {
    guard.selectAll = false;
    const url = toText(args.url);
    if (url) {
      guard.url = url;
      // Going elsewhere ends the wait, or the next existing document would pass for the new one.
      guard.creating = NEW_GOOGLE_DOC.test(url);
    }
  }
  guard.url = REPORTED_URL.exec(resultText)?.[1] ?? guard.url;
}

function followWindow(guard: EditGuard, tool: string, args: UnknownRecord, resultText: string): void {
  if (!/^(?:app|screen)\./.test(tool)) return;
  const named = tool === 'app.open' || tool === 'app.focus' ? toText(args.name) || toText(args.app) : '';
  guard.window = named || REPORTED_WINDOW.exec(resultText)?.[1]?.trim() || guard.window;
}
