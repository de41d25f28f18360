// The two models that tell voices apart. They are fetched at the first meeting, from fixed revisions, and verified.
import path from 'node:path';
import { errorMessage } from '../../../../../shared/basics/errors.ts';
import { logger } from '../../../../core/log/logger.ts';
import { sizeOf } from '../../../../core/store/file-facts.ts';
import { fetchFile } from '../../../../speech/transcription/offline/download/fetch-file.ts';
import { localModelDir } from '../../../../speech/transcription/offline/model-folder.ts';
import type { ModelPaths } from '../analysis/engine.ts';

const log = logger('diarize');

interface DiarizeModel {
  role: keyof ModelPaths;
  repo: string;
  revision: string;
  file: string;
  bytes: number;
  sha256: string;
  licence: string;
}

export const DIARIZE_MODELS: readonly DiarizeModel[] = [
  {
    role: 'segmentation',
    repo: 'onnx-community/pyannote-segmentation-3.0',
    revision: '733a93b6473d019a773298e08cefa686894b1854',
    file: 'onnx/model.onnx',
    bytes: 5_986_908,
    sha256: '057ee564753071c0b09b5b611648b50ac188d50846bff5f01e9f7bbf1591ea25',
    licence: 'MIT',
  },
  {
    role: 'embedding',
    repo: 'Wespeaker/wespeaker-voxceleb-resnet34',
    revision: 'ff1ac5bca8ef11e90662b879aa923979e0bd277b',
    file: 'voxceleb_resnet34.onnx',
    bytes: 26_534_127,
    sha256: '9fea6516d7ad6bf0a76c7689f5a49b65d330fad6dde96c91bb4435ffbfe056a1',
    licence: 'Apache-2.0',
  },
];

function modelPath({ repo, file }: DiarizeModel): string {
  return path.join(localModelDir(), ...repo.split('/'), ...file.split('/'));
}

export function modelPaths(): ModelPaths {
  const pathOf = (wanted: DiarizeModel['role']) =>
    DIARIZE_MODELS.filter(({ role }) => role === wanted).map(modelPath)[0] ?? '';
  return { segmentation: pathOf('segmentation'), embedding: pathOf('embedding') };
}

/** A file gets its name only once it is whole and verified, so its size tells enough. */
function diarizerModelsPresent(): boolean {
  return DIARIZE_MODELS.every((model) => sizeOf(modelPath(model)) === model.bytes);
}

async function fetchModel({ repo, revision, file, bytes, sha256 }: DiarizeModel, signal: AbortSignal) {
  const startedAt = Date.now();
  const files = [{ path: file, bytes, sha256 }];
  let received = 0;
  for (const each of files)
    await fetchFile(
      { id: repo, download: { revision, files } },
      each,
      (count) => (received += count),
      signal,
    );
  const megabytes = (received / 1e6).toFixed(1);
  log.info(`fetched ${repo}/${file} (${megabytes}MB) in ${Date.now() - startedAt}ms`);
}

async function fetchMissing(signal: AbortSignal): Promise<boolean> {
  for (const model of DIARIZE_MODELS) {
    if (sizeOf(modelPath(model)) === model.bytes) continue;
    try {
      await fetchModel(model, signal);
    } catch (error) {
      if (signal.aborted) return false;
      const what = `${model.repo}/${model.file}`;
      log.warn(
        `could not fetch ${what} — speakers will come from the meeting app only: ${errorMessage(error)}`,
      );
      return false;
    }
  }
  return true;
}

let fetching: { done: Promise<boolean>; cancel: AbortController } | undefined;

/** False when a download failed. The next call tries again, and goes on where it stopped. */
export function ensureModels(): Promise<boolean> {
  if (fetching) return fetching.done;
  if (diarizerModelsPresent()) return Promise.resolve(true);
  const cancel = new AbortController();
  const done = fetchMissing(cancel.signal).finally(() => (fetching = undefined));
  fetching = { done, cancel };
  return done;
}

/** What has arrived is kept for the next meeting. */
export function cancelModelDownload(): void {
  fetching?.cancel.abort();
}
