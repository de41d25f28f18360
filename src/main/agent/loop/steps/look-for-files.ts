// Commands and other programs write files too, and so did an earlier try at the same work. The program looks for them
// where a step or the model's answer names one, and before a claim of "done" is judged.
import { existsSync, readdirSync, statSync } from 'node:fs';
import { basename, dirname, join } from 'node:path';
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { toText, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { homeFolder, KNOWN_FOLDERS, knownFolder } from '../../../core/files/known-folders.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { sizeOf } from '../../../core/store/file-facts.ts';
import { isWantedFile, namesFile, withoutSources } from '../../reasoning/goal/file-match.ts';
import { addArtifact, addEvidence, dropArtifact } from '../../reasoning/goal/goal.ts';
import { openCriteria, settle } from '../../reasoning/goal/verdict.ts';
import { placesOf } from '../../safety/places.ts';
import { effectPlace } from '../../safety/shell/effect-place.ts';
import type { RunSession } from '../session.ts';
import { mayHaveChanged } from '../standing.ts';
import { provedByFile } from './saved-file.ts';

/** The folders of "Documents/Letters/Thursday.txt", wherever the user keeps their documents. */
function foldersNamedIn(text: string): string[] {
  return (text.match(/\S*[\\/]\S*/g) ?? []).map((path) => {
    const isFull = /^["'“«(]?(?:~|[a-z]:|[\\/])/i.test(path);
    return dirname(resolvePath(isFull ? path : join('~', path)));
  });
}

interface FoundFile {
  path: string;
  name: string;
  bytes: number;
}

/** The file, if this work, or an earlier try at it, has changed it. What was only read may be new, but not by the run. */
function changedFile(run: RunSession, path: string): FoundFile[] {
  const { task, startedAt } = run;
  if (task.since === undefined && !mayHaveChanged(run)) return [];
  const stats = orElse(() => statSync(path), null);
  if (!stats?.isFile() || stats.mtimeMs < (task.since ?? startedAt)) return [];
  return [{ path, name: basename(path), bytes: stats.size }];
}

function noteFound(run: RunSession, { path, name, bytes }: FoundFile): void {
  const { goal, steps } = run;
  addArtifact(goal, { filename: name, path, bytes, at: steps.length });
  addEvidence(goal, {
    claim: `${name} is on this machine at ${path}`,
    source: 'filesystem',
    at: steps.length,
    proves: provedByFile(run, path),
    needle: name,
    detail: `${bytes} bytes`,
  });
}

const COMMAND_WORD = /(?:"[^"]*"|'[^']*'|[^\s"';|&<>()])+/g;

/** The paths among the words of a command, whatever it does with them, in each folder that it goes to. */
function pathsInCommand({ command, cwd }: UnknownRecord): string[] {
  const words = (toText(command).match(COMMAND_WORD) ?? []).map((word) => word.replace(/["']/g, ''));
  const folders = [resolvePath(toText(cwd))];
  for (const [at, word] of words.entries()) {
    const isEntered = /^(?:cd|pushd|set-location)$/i.test(words[at - 1] ?? '');
    const folder = isEntered && effectPlace(word, folders.at(-1) ?? '');
    if (folder) folders.push(folder);
  }
  const named = words.filter((word) => /[./\\]/.test(word));
  return folders.flatMap((folder) => named.flatMap((word) => effectPlace(word, folder) ?? []));
}

/** The files that a step names and that this work has changed, whichever program wrote them. */
export function noteNamedFiles(run: RunSession, { tool, args }: ToolCall): void {
  const known = new Set(run.goal.artifacts.map(({ path }) => path));
  const named = placesOf(tool, args).map((place) => resolvePath(place));
  for (const path of new Set([...named, ...pathsInCommand(args)])) {
    if (!known.has(path)) changedFile(run, path).forEach((file) => noteFound(run, file));
    else if (!existsSync(path)) dropArtifact(run.goal, path);
  }
}

/** What the run has made and not taken away itself. A virus scanner does that seconds after a file was written. */
export function goneAgain({ goal }: RunSession): string[] {
  return goal.artifacts.flatMap(({ path }) => (path && !existsSync(path) ? [path] : []));
}

/** Whatever wrote a file, a later step may have changed it. */
export function measureFiles({ goal }: RunSession): void {
  for (const file of goal.artifacts) file.bytes = sizeOf(file.path) || file.bytes;
}

/** `answer` may name a file that the condition speaks of by its kind only. */
export function lookForFiles(run: RunSession, answer: string): void {
  const { goal } = run;
  const wanted = openCriteria(goal).filter(({ proof }) => proof?.kind === 'file');
  if (wanted.length === 0) return;
  const folders = new Set([
    ...KNOWN_FOLDERS.map(knownFolder),
    homeFolder(),
    ...wanted.flatMap(({ text }) => foldersNamedIn(text)),
  ]);
  const files = [...folders].flatMap((folder) =>
    orElse(() => readdirSync(folder), []).flatMap((name) => changedFile(run, join(folder, name))),
  );
  for (const file of files) {
    const isMeant = (text: string) => namesFile(withoutSources(text)) || answer.includes(file.name);
    if (wanted.some(({ text }) => isMeant(text) && isWantedFile(text, file.name))) noteFound(run, file);
  }
  settle(goal);
}
