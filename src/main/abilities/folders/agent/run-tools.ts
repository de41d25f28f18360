// What the agent's folder tools do.
import { readFile } from 'node:fs/promises';
import { basename, join } from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import type { FolderSummary } from '../../../../shared/folders/folder.ts';
import { fillPlaceholders, type Said, said } from '../../../../shared/language/said.ts';
import { searchForm } from '../../../../shared/language/search.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { num, str } from '../../../agent/tools/arguments.ts';
import type { CitedSource } from '../../../agent/tools/cited-sources.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { refuse } from '../../../core/files/guard.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { sizeOf } from '../../../core/store/file-facts.ts';
import { askDocumentWorker } from '../../documents/document-worker.ts';
import { describeSearch, folderPages, searchKnowledge } from '../search/search.ts';
import { createFolder, findFolder } from '../store/folders.ts';
import { addFile, addLink, addText } from '../store/items.ts';
import { INDEX_FILE } from '../store/names.ts';
import type { AddOutcome } from '../store/new-item.ts';
import { entryPath, readPart } from '../store/read-part.ts';
import { chooseFolder, foldersInReach, mayUseFolder, Unanswered } from './reach.ts';

const MAX_INDEX_CHARS = 8000;
const SHOWN_SUBS = 8;
const SHOWN_NOTE_CHARS = 120;
const SHOWN_FIGURES = 12;

type Operation = (args: UnknownRecord, context: ToolContext) => Promise<ToolResult>;

const text = (value: unknown) => str(value).trim();
const refused = (why: string): ToolResult => ({ ok: false, text: why });

/** What fails becomes an answer, so that the run goes on. */
function answering(operate: Operation): Operation {
  return async (args, context) => {
    try {
      return await operate(args, context);
    } catch (error) {
      return error instanceof Unanswered ? refused(error.message) : failed(errorMessage(error));
    }
  };
}

async function folderFor(args: UnknownRecord, context: ToolContext): Promise<FolderSummary> {
  return chooseFolder(await foldersInReach(context), args);
}

function listLines({ name, kind, files, subs, note, path }: FolderSummary): string[] {
  const within = subs.length > 0 ? `; sub-folders: ${subs.slice(0, SHOWN_SUBS).join(', ')}` : '';
  const about = note ? ` — ${cutText(note, SHOWN_NOTE_CHARS)}` : '';
  return [`- ${name} (${kind}, ${counted(files, 'file')}${within})${about}`, `  ${join(path, INDEX_FILE)}`];
}

export const list = answering(async (_args, context) => {
  const folders = await foldersInReach(context);
  if (folders.length === 0) return succeeded('There are no client or project folders yet.');
  return succeeded([`${counted(folders.length, 'folder')}:`, ...folders.flatMap(listLines)].join('\n'));
});

export const index = answering(async (args, context) => {
  const { name, path, subs } = await folderFor(args, context);
  const asked = text(args.sub)
    .split(/[/\\]/)
    .map((segment) => segment.trim())
    .filter((segment) => segment && segment !== '.' && segment !== '..');
  const known = subs.find((each) => searchForm(each) === searchForm(asked.join('/')));
  const sub = known?.split('/') ?? asked;
  const file = join(path, ...sub, INDEX_FILE);
  const written = await readFile(file, 'utf8').catch(() => '');
  if (!written) return refused(`There is no ${INDEX_FILE} for ${[name, ...sub].join('/')}.`);
  const shown =
    written.length > MAX_INDEX_CHARS
      ? `${cutText(written, MAX_INDEX_CHARS)}\n… (the index goes on; search the folder rather than reading it all)`
      : written;
  return succeeded(`${file}\n\n${shown}`);
});

const citedAs = (id: string, folder: string, name: string, label: Said): CitedSource => ({
  id,
  folder,
  name,
  paged: label.text === 'page {n}',
});

export const search = answering(async (args, context) => {
  const query = text(args.query) || text(args.q) || text(args.question);
  if (!query) return refused('Say what to look for: { "query": "…" }.');
  const inReach = await foldersInReach(context);
  const chosen = text(args.folder) ? chooseFolder(inReach, args) : undefined;
  context.progress(said('Searching the folder…'));
  const found = await searchKnowledge(query, {
    folders: (chosen ? [chosen] : inReach).map(({ id }) => id),
    limit: num(args.limit, 0),
    sub: text(args.sub),
  });
  const scope = chosen ? `the ${chosen.name} folder` : 'the folders';
  const cited = found.snippets.map(({ id, folderName, title, label }) =>
    citedAs(id, folderName, title, label),
  );
  return { ...succeeded(describeSearch(found, query, scope)), cited };
});

export const read = answering(async (args, context) => {
  const { id: folder, name } = await folderFor(args, context);
  const [, id] = /(?:^|[[,\s])(S\d+)(?=[\],\s]|$)/i.exec(text(args.file ?? args.id)) ?? [];
  if (!id)
    return refused('Name the file by its id from the index or a citation: { "file": "S3", "part": 7 }.');
  const part = Math.max(1, num(args.part ?? args.page, 1));
  const read = await readPart(folder, id, part);
  const head = `[${name}, ${read.entry.id} p${read.index}] ${read.entry.title}, ${fillPlaceholders(read.label)} (part ${read.index} of ${read.parts}):`;
  const more = read.cut ? '\n… (this part goes on; search for the exact thing you need)' : '';
  const cited = [citedAs(read.entry.id, name, read.entry.title, read.label)];
  return { ...succeeded(`${head}\n\n${read.text}${more}`), cited };
});

function figuresLine(figures: readonly string[]): string {
  return `- FIGURES NOT IN ANY FILE: ${figures.slice(0, SHOWN_FIGURES).join(', ')} — find each with folders.search and cite it. Where you worked it out from what they say, show the sum: "2 × 1.5% = 3%". Take out any other. If the documents do not give it, say "The documents don't support that."`;
}

export const check = answering(async (args, context) => {
  const draft = text(args.draft) || text(args.text);
  if (!draft) return refused('Pass the draft: { "folder": "…", "draft": "…" }.');
  const { id, path } = await folderFor(args, context);
  const documents = await folderPages(id);
  const report = await askDocumentWorker('checkDraft', { draft, folder: path, documents }, 'draft');
  const isSound = report.missingFigures.length === 0;
  const closing = isSound
    ? 'No figure in the draft is missing from the files.'
    : figuresLine(report.missingFigures);
  const ok = report.ok && isSound;
  return { ok, text: ok || !isSound ? `${report.text}\n${closing}` : report.text };
});

/** The folder to add to, which is made when the call asks for that. */
async function folderToFill(args: UnknownRecord, context: ToolContext): Promise<FolderSummary> {
  const folders = await foldersInReach(context);
  const wanted = text(args.folder);
  const found = findFolder(folders, wanted);
  if (found) return found;
  if (wanted && args.create === true) {
    if (!mayUseFolder(wanted, context))
      throw new Unanswered(`A folder called "${wanted}" is outside this agent's folders.`);
    const kind = ['client', 'project'].includes(text(args.kind)) ? text(args.kind) : 'other';
    return createFolder({ name: wanted, kind, note: '' });
  }
  try {
    return chooseFolder(folders, args);
  } catch (error) {
    throw new Unanswered(`${errorMessage(error)} To make it, call again with "create": true.`);
  }
}

/** Undefined when the call gives nothing to add. */
function additionOf(args: UnknownRecord): ((folder: string) => Promise<AddOutcome>) | undefined {
  const [file, url, pasted] = [text(args.file ?? args.path), text(args.url ?? args.link), text(args.text)];
  const sub = text(args.sub);
  if (file) {
    const path = resolvePath(file);
    const refusal = refuse(path);
    if (refusal) throw new Error(refusal);
    return (folder) => addFile(folder, path, { sub });
  }
  if (url) return (folder) => addLink(folder, url, { sub });
  if (pasted) return (folder) => addText(folder, { text: pasted, title: text(args.title), sub });
  return undefined;
}

function describeAddition({ entry, duplicate }: AddOutcome, folder: string): ToolResult {
  const { id, title, kind, parts, notes, error } = entry;
  if (duplicate) return succeeded(`${id} ${title} is already in ${folder}; nothing was added.`);
  if (error)
    return refused(
      `The file was kept in ${folder} as ${id}, but it could not be read: ${fillPlaceholders(error)}`,
    );
  const added = `Added to ${folder} as ${id} "${title}" — ${kind}, ${counted(parts.length, 'part')}.`;
  return succeeded([added, ...notes, 'Search it with folders.search.'].join(' '));
}

export const add = answering(async (args, context) => {
  const addTo = additionOf(args);
  if (!addTo) return refused('Give a "file", a "url" or the "text" to add.');
  const { id, name } = await folderToFill(args, context);
  context.progress(said('Adding to {name}…', { name }));
  return describeAddition(await addTo(id), name);
});

export const save = answering(async (args, context) => {
  const [markdown, title] = [text(args.text) || text(args.markdown), text(args.title)];
  if (!markdown || !title) return refused('Give the "title" and the "text" (Markdown) to save.');
  const { id, name, path: dir } = await folderFor(args, context);
  const { entry, duplicate } = await addText(id, {
    text: markdown,
    title,
    sub: text(args.sub),
    origin: 'agent',
    replace: text(args.replace),
  });
  const path = entryPath(dir, entry);
  return {
    ok: true,
    text: duplicate
      ? `That text is already saved in ${name} as ${entry.id}.`
      : `Saved in ${name} as ${entry.id} "${entry.title}": ${path}`,
    file: { path, name: basename(path), bytes: sizeOf(path) },
  };
});
