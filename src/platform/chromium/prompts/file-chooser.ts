// A file chooser: a folder's listing over a field that takes a name or a whole path.
import { readdir, stat } from 'node:fs/promises';
import path from 'node:path';
import type { FileChoice } from '../../dialogs.ts';
import type { AppWindow } from '../../windows.ts';
import { type Answer, ask, escapeHtml } from './prompt-page.ts';

export interface FileRequest extends FileChoice {
  pick: 'file' | 'files' | 'folder' | 'save';
}

interface View {
  folder: string;
  typed: string;
  problem?: string;
  /** The existing file that the user has been warned about, and may now replace. */
  toReplace?: string;
}

const ACCEPT_LABELS = { file: 'Open', files: 'Open', folder: 'Choose this folder', save: 'Save' };
const ENTRY = 'entry:';

async function kindOf(place: string): Promise<'folder' | 'file' | undefined> {
  return stat(place).then(
    (found) => (found.isDirectory() ? 'folder' : 'file'),
    () => undefined,
  );
}

function passesFilters(name: string, { filters = [] }: FileRequest): boolean {
  const extensions = filters.flatMap((filter) => filter.extensions);
  return (
    extensions.length === 0 ||
    extensions.some((ending) => ending === '*' || name.toLowerCase().endsWith(`.${ending.toLowerCase()}`))
  );
}

async function listingHtml(folder: string, request: FileRequest): Promise<string> {
  const names = (await readdir(folder).catch(() => [])).filter((name) => !name.startsWith('.'));
  names.sort((first, second) => first.localeCompare(second));
  const kinds = await Promise.all(names.map((name) => kindOf(path.join(folder, name))));
  const folders = ['..', ...names.filter((_, index) => kinds[index] === 'folder')];
  const files = names.filter(
    (name, index) => kinds[index] === 'file' && request.pick !== 'folder' && passesFilters(name, request),
  );
  const button = (name: string, label: string) =>
    `<button class="row" value="${ENTRY}${escapeHtml(name)}">${escapeHtml(label)}</button>`;
  const tickBox = (name: string) =>
    `<label class="row"><input type="checkbox" name="ticked" value="${escapeHtml(name)}"> ${escapeHtml(name)}</label>`;
  return [
    ...folders.map((name) => button(name, `${name}/`)),
    ...files.map((name) => (request.pick === 'files' ? tickBox(name) : button(name, name))),
  ].join('');
}

async function viewHtml({ folder, typed, problem, toReplace }: View, request: FileRequest): Promise<string> {
  return `<div class="dialog">
    <h1>${escapeHtml(folder)}</h1>
    <div class="grow list">${await listingHtml(folder, request)}</div>
    <input type="text" name="typed" aria-label="Name or path" placeholder="Name or path" value="${escapeHtml(typed)}" autofocus>
    ${problem ? `<p class="problem" role="alert">${escapeHtml(problem)}</p>` : ''}
    <div class="buttons">
      <button value="cancel">Cancel</button>
      <button value="accept" class="default">${toReplace ? 'Replace' : ACCEPT_LABELS[request.pick]}</button>
    </div>
  </div>`;
}

async function firstView({ defaultPath = '', pick }: FileRequest, home: string): Promise<View> {
  const place = path.resolve(home, defaultPath);
  if ((await kindOf(place)) === 'folder') return { folder: place, typed: '' };
  const folder = (await kindOf(path.dirname(place))) === 'folder' ? path.dirname(place) : home;
  return { folder, typed: pick === 'save' ? path.basename(place) : '' };
}

async function saveTo(place: string, view: View): Promise<View | string[]> {
  if ((await kindOf(path.dirname(place))) !== 'folder')
    return { ...view, problem: 'There is no such folder.' };
  if (!(await kindOf(place)) || view.toReplace === place) return [place];
  return { ...view, toReplace: place, problem: `${path.basename(place)} already exists.` };
}

/** The chosen paths, or what to show next. */
async function follow(
  { button, typed, ticked }: Answer,
  view: View,
  { pick }: FileRequest,
): Promise<View | string[]> {
  const { folder } = view;
  const isEntry = button.startsWith(ENTRY);
  if (!isEntry && ticked.length > 0) return ticked.map((name) => path.join(folder, name));
  const name = isEntry ? button.slice(ENTRY.length) : typed;
  const place = path.resolve(folder, name);
  const kind = await kindOf(place);
  if (kind === 'folder' && pick === 'folder' && !isEntry) return [place];
  if (kind === 'folder') return { folder: place, typed: isEntry ? typed : '' };
  if (pick === 'save')
    return saveTo(place, { folder, typed: name, toReplace: isEntry ? undefined : view.toReplace });
  if (kind === 'file' && pick !== 'folder') return [place];
  return { folder, typed, problem: `There is no such ${pick === 'folder' ? 'folder' : 'file'}.` };
}

export async function chooseFiles(window: AppWindow, request: FileRequest, home: string): Promise<string[]> {
  let step: View | string[] = await firstView(request, home);
  while (!Array.isArray(step)) {
    const answer = await ask(window, await viewHtml(step, request));
    step = answer && answer.button !== 'cancel' ? await follow(answer, step, request) : [];
  }
  return step;
}
