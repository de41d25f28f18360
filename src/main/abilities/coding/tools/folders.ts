// The project folder that a coding tool works in, past the file guard and a named agent's limits.
import fs from 'node:fs';
import { join } from 'node:path';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { scratchFolderName } from '../../../agent/reasoning/research/coding-task.ts';
import { scopeRefusal } from '../../../agent/safety/scope-check.ts';
import { madePath } from '../../../agent/store/made-files.ts';
import { str } from '../../../agent/tools/arguments.ts';
import type { ToolContext } from '../../../agent/tools/tool.ts';
import { refuse } from '../../../core/files/guard.ts';
import { knownFolder } from '../../../core/files/known-folders.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { logger } from '../../../core/log/logger.ts';
import { isFolder, statOrNull } from '../../../core/store/file-facts.ts';
import { openFolders, openIdeWindows } from '../handoff/editor-windows.ts';
import { gatherProjects, markerOnDisk } from '../project/candidates.ts';
import { askText, asksForNew, chooseProject, namesFolder } from '../project/choose-project.ts';
import { projectsOnDisk } from '../project/on-disk.ts';
import { isCommandJob, listProcesses, processesFor } from '../records/processes.ts';

const log = logger('code');

export type Gated = { ok: true; path: string } | { ok: false; text: string };
export type ProjectFolder =
  | { ok: true; path: string; made: boolean; why: string }
  | { ok: false; text: string };

const refused = (text: string) => ({ ok: false as const, text: `FAILED: ${text}` });

/** `tool` is the one that wants to work there, for the limits of a named agent. */
export function gate(written: string, tool: string, { bounds }: Pick<ToolContext, 'bounds'>): Gated {
  const path = resolvePath(written);
  if (!path) return refused('which folder?');
  const limits = bounds?.scopes;
  const why =
    refuse(path) ?? (limits ? scopeRefusal(limits.scopes, limits.folderPaths, tool, { cwd: path }) : null);
  return why ? refused(why) : { ok: true, path };
}

/** Where new code goes when no folder is named. */
function newCodeFolder(brief: string): string {
  return join(knownFolder('documents'), 'Dorvane', 'code', scratchFolderName(brief));
}

/** A folder that is there, or that is made now. */
export async function projectFolderAt(
  written: string,
  tool: string,
  context: Pick<ToolContext, 'bounds'>,
): Promise<ProjectFolder> {
  const gated = gate(written, tool, context);
  if (!gated.ok) return gated;
  const { path } = gated;
  const stats = statOrNull(path);
  if (stats && !stats.isDirectory()) return refused(`${path} is a file, not a project folder`);
  try {
    if (!stats) await fs.promises.mkdir(path, { recursive: true });
    return { ok: true, path, made: !stats, why: '' };
  } catch (error) {
    return refused(`could not create ${path} — ${errorMessage(error)}`);
  }
}

/**
 * A new program would replace what is there, unless the person named the folder, or this run has made what is in it. The
 * model may have found a project whose name the request happens to share.
 */
function holdsAnotherProgram(path: string, asked: string, runId?: string): boolean {
  const marker = isFolder(path) ? markerOnDisk(path) : null;
  if (!marker || namesFolder(asked, path)) return false;
  const isOwn = processesFor(runId).some(({ cwd }) => cwd === path);
  return !isOwn && madePath(runId ?? '', marker) !== join(path, marker);
}

export interface CodeRequest {
  /** The folder, as the model gives it. */
  given: string;
  brief: string;
  isNew: boolean;
}

export function codeRequest(args: UnknownRecord, brief: string): CodeRequest {
  return {
    given: str(args.cwd ?? args.folder ?? args.path).trim(),
    brief,
    isNew: /^true$/i.test(str(args.new)),
  };
}

/** Where a new job belongs: in the folder that is named, or in the project that the request means. Makes nothing. */
export async function findProject(
  { given, brief, isNew }: CodeRequest,
  { task = '', runId }: { task?: string; runId?: string },
): Promise<{ kind: 'use' | 'new'; path: string; why: string } | { kind: 'ask'; text: string }> {
  const written = resolvePath(given);
  const asked = task || brief;
  const makesNew = written !== '' && (isNew || asksForNew(asked, written));
  const named = makesNew && holdsAnotherProgram(written, asked, runId) ? '' : written;
  const windows = await openIdeWindows().catch(() => []);
  const jobs = listProcesses().filter((job) => !isCommandJob(job));
  const worked = gatherProjects({
    openEditor: openFolders(windows),
    recentJobs: jobs.map(({ cwd, startedAt }) => ({ cwd, at: startedAt })),
  });
  const choice = chooseProject({
    request: `${brief}\n${task}`,
    asked,
    isNew,
    given: named,
    candidates: isFolder(named) ? worked : [...worked, ...(await projectsOnDisk())],
    exists: isFolder,
    markerOf: markerOnDisk,
    newFolder: newCodeFolder(brief),
  });
  if (choice.kind === 'ask') {
    log.info(`asking which project folder: ${choice.why} (${counted(choice.options.length, 'option')})`);
    return { kind: 'ask', text: askText(choice) };
  }
  // VS Code writes "c:\shop".
  return { ...choice, path: resolvePath(choice.path) };
}

export async function chooseProjectFolder(
  request: CodeRequest,
  tool: string,
  context: ToolContext,
): Promise<ProjectFolder> {
  const choice = await findProject(request, context);
  if (choice.kind === 'ask') return { ok: false, text: choice.text };
  const folder = await projectFolderAt(choice.path, tool, context);
  if (!folder.ok) return folder;
  log.info(`project folder ${folder.path}: ${choice.why}`);
  return { ...folder, why: choice.why };
}

/** A path inside a folder, unless it is absolute. */
export function within(folder: string, file: string): string {
  return resolvePath(file) === file || /^(?:~|[a-z]:[\\/]|[\\/])/i.test(file) ? file : join(folder, file);
}
