// Downloads one file of a model: resumed where the last attempt stopped, and verified before it gets its name.
import { createHash, type Hash } from 'node:crypto';
import { createReadStream } from 'node:fs';
import fs from 'node:fs/promises';
import path from 'node:path';
import { SaidError } from '../../../../../shared/basics/failures.ts';
import { MINUTE_MS, SECOND_MS } from '../../../../../shared/basics/time.ts';
import { said } from '../../../../../shared/language/said.ts';
import type { LocalModel, ModelFile } from '../../../../../shared/transcription/local-models.ts';
import { outsideAddress } from '../../../../core/net/addresses.ts';
import { refuseWebPage } from '../../../../core/net/sign-in-page.ts';
import { renameInTime } from '../../../../core/store/atomic-file.ts';
import { sizeOf } from '../../../../core/store/file-facts.ts';
import { isComplete, modelFilePath, PARTIAL_SUFFIX } from '../model-folder.ts';
import { localDownloadsHeld, whileHeld } from './holds.ts';

const STALL_MS = MINUTE_MS;
const STALL_CHECK_MS = 5 * SECOND_MS;
const PARTIAL_CONTENT = 206;

/** Where a model lies on the hub. */
export type PinnedModel = Pick<LocalModel, 'id' | 'download'>;

interface Transfer {
  url: string;
  file: ModelFile;
  partFile: string;
  /** Of everything in the part file. */
  digest: Hash;
  bytes: number;
  /** Told every change in the bytes on disk; a negative one when a file starts again. */
  onBytes: (count: number) => void;
}

function localModelFileUrl(model: PinnedModel, file: ModelFile): string {
  return `${outsideAddress('modelHub')}/${model.id}/resolve/${model.download?.revision ?? 'main'}/${file.path}`;
}

/** Aborts when nothing has arrived for too long. Time on hold does not count. */
function watchForStall(file: ModelFile) {
  const stalled = new AbortController();
  let activeAt = Date.now();
  const noteActivity = () => void (activeAt = Date.now());
  const timer = setInterval(() => {
    if (localDownloadsHeld()) noteActivity();
    if (Date.now() - activeAt > STALL_MS) stalled.abort(new Error(`the download of ${file.path} stalled`));
  }, STALL_CHECK_MS);
  return { signal: stalled.signal, noteActivity, end: () => clearInterval(timer) };
}

function count(transfer: Transfer, chunk: Uint8Array): void {
  transfer.digest.update(chunk);
  transfer.bytes += chunk.length;
  transfer.onBytes(chunk.length);
}

/** Null where it is not told, as of what is packed on the way. */
function lengthOf({ headers }: Response): number | null {
  const length = headers.get('content-length');
  return length === null || headers.has('content-encoding') ? null : Number(length);
}

async function receiveRest(transfer: Transfer, signal: AbortSignal): Promise<void> {
  const { url, file, partFile } = transfer;
  await whileHeld(signal);
  const stall = watchForStall(file);
  let part: fs.FileHandle | undefined;
  try {
    const headers = transfer.bytes > 0 ? { Range: `bytes=${transfer.bytes}-` } : undefined;
    const response = await fetch(url, { headers, signal: AbortSignal.any([signal, stall.signal]) });
    if (!response.ok || !response.body) {
      await response.body?.cancel();
      const { status } = response;
      throw new SaidError(
        said('{host} did not send it (error {status}).', { host: new URL(url).host, status }),
      );
    }
    await refuseWebPage(response);
    const isRest = response.status === PARTIAL_CONTENT;
    const length = lengthOf(response);
    const awaited = isRest ? file.bytes - transfer.bytes : file.bytes;
    if (length !== null && length !== awaited) {
      await response.body.cancel();
      throw spoiled(url, `${length} bytes came for ${file.path}, where ${awaited} are missing`);
    }
    // A server that ignores the range sends the whole file.
    if (transfer.bytes > 0 && !isRest) {
      transfer.onBytes(-transfer.bytes);
      transfer.bytes = 0;
      transfer.digest = createHash('sha256');
    }
    part = await fs.open(partFile, transfer.bytes > 0 ? 'a' : 'w');
    for await (const chunk of response.body) {
      await part.appendFile(chunk);
      count(transfer, chunk);
      stall.noteActivity();
      await whileHeld(signal);
    }
  } finally {
    stall.end();
    await part?.close();
  }
}

/** The log gets the detail, and the user a sentence. */
function spoiled(url: string, detail: string): SaidError {
  const error = new SaidError(said('What {host} sent arrived damaged.', { host: new URL(url).host }));
  error.message = detail;
  return error;
}

/** Every failure but a wrong checksum leaves the part file for the next attempt. */
export async function fetchFile(
  model: PinnedModel,
  file: ModelFile,
  onBytes: Transfer['onBytes'],
  signal: AbortSignal,
): Promise<void> {
  if (isComplete(model.id, file)) return onBytes(file.bytes);
  const target = modelFilePath(model.id, file.path);
  const partFile = target + PARTIAL_SUFFIX;
  await fs.mkdir(path.dirname(target), { recursive: true });
  if (sizeOf(partFile) > file.bytes) await fs.rm(partFile);

  const url = localModelFileUrl(model, file);
  const transfer: Transfer = { url, file, partFile, digest: createHash('sha256'), bytes: 0, onBytes };
  if (sizeOf(partFile) > 0) for await (const chunk of createReadStream(partFile)) count(transfer, chunk);
  if (transfer.bytes < file.bytes) await receiveRest(transfer, signal);

  if (transfer.bytes !== file.bytes)
    throw spoiled(url, `${file.path} stopped at ${transfer.bytes} of ${file.bytes} bytes`);
  if (file.sha256 && transfer.digest.digest('hex') !== file.sha256) {
    await fs.rm(partFile);
    throw spoiled(url, `${file.path} did not match its checksum and was deleted`);
  }
  await renameInTime(partFile, target);
}
