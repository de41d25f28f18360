// Which editors this computer has, and where. The program file decides; what Windows knows fills in the rest.
import { access, readdir, stat } from 'node:fs/promises';
import path from 'node:path';
import { platform } from '../../../../platform/current.ts';
import { readRange } from '../../../core/files/read-range.ts';
import type { Editor } from '../../video-projects/routing/editors.ts';
import { APP_NAMES } from './app-keys.ts';
import { type Inventory, readInventory, type UninstallEntry } from './inventory.ts';

export interface EditorApp {
  app: Editor;
  installed: boolean;
  name: string;
  version: string | null;
  exe: string | null;
  running: boolean;
}

export interface ResolveApp extends EditorApp {
  edition: 'studio' | 'free';
  /** Runs scripts from outside. */
  fuscript: string | null;
}

export interface CapCutApp extends EditorApp {
  /** The folder of its projects. */
  drafts: string | null;
}

export type EditorApps = Record<Exclude<Editor, 'davinci' | 'capcut'>, EditorApp> & {
  davinci: ResolveApp;
  capcut: CapCutApp;
};

const VERSION = /\d+(?:\.\d+)+/;
const VERSION_FOLDER = /^\d+(?:\.\d+)+$/;

const exists = (file: string) =>
  access(file).then(
    () => true,
    () => false,
  );

const listing = (folder: string) => readdir(folder).catch(() => []);

async function firstExisting(files: readonly string[]): Promise<string | null> {
  for (const file of files) if (await exists(file)) return file;
  return null;
}

const homeFolder = (...parts: string[]) => path.join(platform().app.paths.home, ...parts);

function programFolders(): string[] {
  const { ProgramW6432, ProgramFiles } = process.env;
  const folders = [ProgramW6432, ProgramFiles, String.raw`C:\Program Files`];
  return [...new Set(folders.flatMap((folder) => folder || []))];
}

/** The newest comes first. */
async function adobeFolders(product: RegExp): Promise<string[]> {
  const found = programFolders().map(async (root) => {
    const folder = path.join(root, 'Adobe');
    return (await listing(folder))
      .filter((name) => product.test(name))
      .map((name) => path.join(folder, name));
  });
  return (await Promise.all(found)).flat().sort().reverse();
}

const entryOf = ({ apps }: Inventory, product: RegExp): UninstallEntry | undefined =>
  apps.find(({ name }) => product.test(name));

const isRunning = ({ procs }: Inventory, program: RegExp) => procs.some((name) => program.test(name));

const versionIn = (text = '') => VERSION.exec(text)?.[0] ?? null;

async function findResolve(inventory: Inventory): Promise<ResolveApp> {
  const entry = entryOf(inventory, /DaVinci Resolve/i);
  const usual = programFolders().map((root) => path.join(root, 'Blackmagic Design', 'DaVinci Resolve'));
  const folders = entry?.location ? [entry.location, ...usual] : usual;
  const exe = await firstExisting(folders.map((folder) => path.join(folder, 'Resolve.exe')));
  return {
    app: 'davinci',
    installed: exe !== null,
    name: entry?.name || APP_NAMES.davinci,
    version: entry?.version || null,
    exe,
    running: isRunning(inventory, /^Resolve$/i),
    edition: /studio/i.test(entry?.name ?? '') ? 'studio' : 'free',
    fuscript: exe && (await firstExisting([path.join(path.dirname(exe), 'fuscript.exe')])),
  };
}

/** Above 0 when `one` is the newer version. */
function compareVersions(one: string, other: string): number {
  const [first, second] = [one, other].map((version) => version.split('.').map(Number));
  const length = Math.max(first?.length ?? 0, second?.length ?? 0);
  for (let at = 0; at < length; at++) {
    const difference = (first?.[at] ?? 0) - (second?.[at] ?? 0);
    if (difference !== 0) return difference;
  }
  return 0;
}

async function findCapCut(inventory: Inventory): Promise<CapCutApp> {
  const base = path.join(process.env.LOCALAPPDATA || homeFolder('AppData', 'Local'), 'CapCut');
  const apps = path.join(base, 'Apps');
  const newest = (await listing(apps))
    .filter((name) => VERSION_FOLDER.test(name))
    .sort(compareVersions)
    .at(-1);
  const version = newest ?? versionIn(entryOf(inventory, /CapCut/i)?.version);
  const programs = version ? [path.join(apps, version, 'CapCut.exe')] : [];
  const exe = await firstExisting([...programs, path.join(apps, 'CapCut.exe')]);
  return {
    app: 'capcut',
    installed: exe !== null,
    name: APP_NAMES.capcut,
    version,
    exe,
    running: isRunning(inventory, /^CapCut$/i),
    drafts: await firstExisting([path.join(base, 'User Data', 'Projects', 'com.lveditor.draft')]),
  };
}

async function findPremiere(inventory: Inventory): Promise<EditorApp> {
  const entry = entryOf(inventory, /Premiere/i);
  let exe: string | null = null;
  for (const folder of await adobeFolders(/Premiere/i)) {
    const program = (await listing(folder)).find((name) => /^Adobe Premiere.*\.exe$/i.test(name));
    if (!program) continue;
    exe = path.join(folder, program);
    break;
  }
  return {
    app: 'premiere',
    installed: exe !== null,
    name: entry?.name || 'Adobe Premiere Pro',
    version: entry?.version || (exe && versionIn(path.basename(path.dirname(exe)))),
    exe,
    running: isRunning(inventory, /^Adobe Premiere/i),
  };
}

async function findAfterEffects(inventory: Inventory): Promise<EditorApp> {
  const entry = entryOf(inventory, /After Effects/i);
  const folders = await adobeFolders(/After Effects/i);
  const exe = await firstExisting(folders.map((folder) => path.join(folder, 'Support Files', 'AfterFX.exe')));
  return {
    app: 'aftereffects',
    installed: exe !== null,
    name: entry?.name || 'Adobe After Effects',
    version: entry?.version || (exe && versionIn(path.basename(path.dirname(path.dirname(exe))))),
    exe,
    running: isRunning(inventory, /^AfterFX$/i),
  };
}

/** Never fails: what cannot be read counts as not there. */
export async function detectApps(): Promise<EditorApps> {
  const inventory = await readInventory();
  const [davinci, capcut, premiere, aftereffects] = await Promise.all([
    findResolve(inventory),
    findCapCut(inventory),
    findPremiere(inventory),
    findAfterEffects(inventory),
  ]);
  const website = { installed: true, version: null, exe: null, running: false };
  return {
    davinci,
    capcut,
    premiere,
    aftereffects,
    express: { app: 'express', name: APP_NAMES.express, ...website },
  };
}

/** What lies there is listed in Resolve's menu Workspace > Scripts. */
export function resolveScriptsDir(): string {
  const roaming = process.env.APPDATA || homeFolder('AppData', 'Roaming');
  const own = ['Blackmagic Design', 'DaVinci Resolve', 'Support', 'Fusion', 'Scripts', 'Utility'];
  return path.join(roaming, ...own);
}

async function beginningOf(file: string): Promise<string> {
  return (await readRange(file, 0, 64)).toString('utf8').trim();
}

async function foldersByAge(folder: string): Promise<string[]> {
  const names = (await listing(folder)).filter((name) => !name.startsWith('.'));
  const entries = await Promise.all(
    names.map(async (name) => {
      const file = path.join(folder, name);
      const facts = await stat(file).catch(() => null);
      return { file, isFolder: facts?.isDirectory() ?? false, changed: facts?.mtimeMs ?? 0 };
    }),
  );
  const folders = entries.filter(({ isFolder }) => isFolder);
  return folders.toSorted((one, other) => other.changed - one.changed).map(({ file }) => file);
}

/** How CapCut writes its projects. Only the beginning of the newest is looked at. */
export async function capcutDraftFormat(drafts: string | null): Promise<'plain' | 'encrypted' | 'none'> {
  if (!drafts) return 'none';
  for (const folder of await foldersByAge(drafts)) {
    const draft = await firstExisting(
      ['draft_content.json', 'draft_info.json'].map((name) => path.join(folder, name)),
    );
    if (!draft) continue;
    const beginning = await beginningOf(draft).catch(() => null);
    if (beginning === null) return 'none';
    return beginning.startsWith('{') ? 'plain' : 'encrypted';
  }
  return 'none';
}
