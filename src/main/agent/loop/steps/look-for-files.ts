// Before a claim of "done" is judged, the program looks for the files that it must have brought. Commands and other
// programs write files too, and so did an earlier try at the same work.
import { readdirSync, statSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { homeFolder, KNOWN_FOLDERS, knownFolder } from '../../../core/files/known-folders.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { isWantedFile, namesFile, withoutSources } from '../../reasoning/goal/file-match.ts';
import { addArtifact, addEvidence } from '../../reasoning/goal/goal.ts';
import { openCriteria, settle } from '../../reasoning/goal/verdict.ts';
import type { RunSession } from '../session.ts';

/** The folders of "Documents/Letters/Thursday.txt", wherever the user keeps their documents. */
function foldersNamedIn(text: string): string[] {
  return (text.match(/\S*[\\/]\S*/g) ?? []).map((path) => {
    const isFull = /^["'“«(]?(?:~|[a-z]:|[\\/])/i.test(path);
    return dirname(resolvePath(isFull ? path : join('~', path)));
  });
}

function filesIn(folder: string): { path: string; name: string; bytes: number; changedAt: number }[] {
  return orElse(() => readdirSync(folder), []).flatMap((name) => {
    const path = join(folder, name);
    const stats = orElse(() => statSync(path), null);
    return stats?.isFile() ? [{ path, name, bytes: stats.size, changedAt: stats.mtimeMs }] : [];
  });
}

export function lookForFiles(run: RunSession): void {
  const { goal, task, startedAt, steps } = run;
  const wanted = openCriteria(goal).filter(
    ({ proof, text }) => proof?.kind === 'file' && namesFile(withoutSources(text)),
  );
  if (wanted.length === 0) return;
  const folders = new Set([
    ...KNOWN_FOLDERS.map(knownFolder),
    homeFolder(),
    ...wanted.flatMap(({ text }) => foldersNamedIn(text)),
  ]);
  for (const { path, name, bytes, changedAt } of [...folders].flatMap(filesIn)) {
    if (changedAt < (task.since ?? startedAt) || !wanted.some(({ text }) => isWantedFile(text, name)))
      continue;
    addArtifact(goal, { filename: name, path, bytes, at: steps.length });
    addEvidence(goal, {
      claim: `${name} is on this machine at ${path}`,
      source: 'filesystem',
      at: steps.length,
      proves: 'file',
      needle: name,
      detail: `${bytes} bytes`,
    });
  }
  settle(goal);
}
