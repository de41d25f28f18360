// "Export everything": one ZIP file in Downloads with what this computer and the server hold about the user.
import { randomUUID } from 'node:crypto';
import { statSync } from 'node:fs';
import { mkdir, rm } from 'node:fs/promises';
import path from 'node:path';
import { platform } from '../../../../platform/current.ts';
import type { ExportResult } from '../../../../shared/account/account.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { sentenceOf } from '../../../../shared/basics/failures.ts';
import { asSaid, fillPlaceholders, joined, said, type Said } from '../../../../shared/language/said.ts';
import { listFiles } from '../../archive/zip.ts';
import { zipFolder } from '../../archive/zip-folder.ts';
import { logger } from '../../log/logger.ts';
import { call, failure } from '../api-call.ts';
import { EXPORT_README } from './readme.ts';
import { writeServerExport } from './server-export.ts';
import { stageFile, stageJson } from './staging.ts';
import { scratchPath } from '../../files/scratch.ts';

const log = logger('account');

interface ManifestFacts {
  appVersion: string;
  at: Date;
  serverNote?: Said;
}

function exportManifest(staging: string, { appVersion, at, serverNote }: ManifestFacts) {
  return {
    app: 'Dorvane',
    appVersion,
    exportedAt: at.toISOString(),
    serverIncluded: !serverNote,
    ...(serverNote && { serverNote: fillPlaceholders(serverNote) }),
    files: listFiles(staging).map((name) => ({ path: name, bytes: statSync(path.join(staging, name)).size })),
  };
}

async function download(apiPath: string): Promise<Uint8Array | null> {
  const response = await call(apiPath);
  return response.ok ? response.bytes() : null;
}

/** The export goes on without the server's part; `note` then says why. */
async function addServerPart(staging: string): Promise<{ recordings: number; note?: Said }> {
  try {
    const response = await call('/api/me/export');
    if (!response.ok) throw new Error(await failure(response, 'the server did not answer.'));
    return { recordings: await writeServerExport(staging, await response.text(), download) };
  } catch (error) {
    const reason = asSaid(sentenceOf(error));
    return { recordings: 0, note: said('What the server holds was not included: {reason}', { reason }) };
  }
}

/** There are always several files: the list of them is one. */
function summary(n: number, recordings: number): Said {
  return recordings > 0
    ? said('Exported everything into one file in Downloads — {n} files, {recordings} of them recordings.', {
        n,
        recordings,
      })
    : said('Exported everything into one file in Downloads — {n} files.', { n });
}

/** `writeLocalPart` gives a sentence on what it had to leave out. */
export async function exportData(
  writeLocalPart?: (staging: string) => Promise<Said | undefined>,
): Promise<ExportResult> {
  const { paths, version } = platform().app;
  const stamp = new Date().toISOString().slice(0, 19).replace(/[T:]/g, '-');
  const staging = scratchPath(`export-${randomUUID()}`);
  const file = path.join(paths.downloads, `Dorvane export ${stamp}.zip`);
  try {
    // The temporary folder may be shared with other users.
    await mkdir(staging, { recursive: true, mode: 0o700 });
    const localNote = await writeLocalPart?.(staging);
    const { recordings, note } = await addServerPart(staging);
    await stageFile(staging, 'README.txt', EXPORT_README);
    const facts = { appVersion: version, at: new Date(), serverNote: note };
    await stageJson(staging, 'manifest.json', exportManifest(staging, facts));

    const message = joined([summary(await zipFolder(staging, file), recordings), localNote, note]);
    return { ok: true, message, folder: paths.downloads, file };
  } catch (error) {
    log.warn('the export failed:', errorMessage(error));
    return { ok: false, message: said('The export failed: {reason}', { reason: asSaid(sentenceOf(error)) }) };
  } finally {
    await rm(staging, { recursive: true, force: true }).catch(() => {});
  }
}
