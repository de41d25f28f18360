// What is marked up: a picture file, a page of a PDF, or the screen now.
import { mkdtemp, readFile, rm, stat } from 'node:fs/promises';
import { basename, extname, join } from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asTrimmed, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { clockFields, localDayKey } from '../../../../shared/basics/time.ts';
import { num } from '../../../agent/tools/arguments.ts';
import { scratchPath } from '../../../core/files/scratch.ts';
import { refuse } from '../../../core/files/guard.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { captureScreenFrame, pictureUrl } from '../../desktop/screen/capture.ts';
import { askDocumentWorker } from '../../documents/document-worker.ts';
import { markedName } from './marks.ts';
import { isScreen, screenshotFolder } from './screen-words.ts';

export interface PictureSource {
  dataUrl: string;
  /** Completes "Marked up …". */
  description: string;
  output: string;
  /** Of a picture file. */
  path?: string;
}

const IMAGE_TYPES = new Map([
  ['.png', 'image/png'],
  ['.jpg', 'image/jpeg'],
  ['.jpeg', 'image/jpeg'],
  ['.webp', 'image/webp'],
  ['.gif', 'image/gif'],
  ['.bmp', 'image/bmp'],
]);
const MIB = 1024 * 1024;
const MAX_BYTES = 40 * MIB;
const PAGE_WIDTH = 1600;

/** The path that is meant, if it may be read and a file is there. */
async function readable(written: string): Promise<string> {
  const path = resolvePath(written);
  const refusal = refuse(path);
  if (refusal) throw new Error(refusal);
  const stats = await stat(path).catch(() => null);
  if (!stats?.isFile()) throw new Error(`there is no file at ${path}`);
  return path;
}

/** Gives a file a folder that only we can read, and takes it away afterwards. */
export async function withTemporaryFile<Result>(
  name: string,
  use: (file: string) => Promise<Result>,
): Promise<Result> {
  const folder = await mkdtemp(scratchPath('markup-'));
  try {
    return await use(join(folder, name));
  } finally {
    await rm(folder, { recursive: true, force: true }).catch(() => {});
  }
}

async function pdfPage(written: string, asked: unknown): Promise<PictureSource> {
  const path = await readable(written);
  const page = Math.max(1, Math.floor(num(asked, 1)));
  const name = basename(path);
  const png = await askDocumentWorker('drawPage', { file: path, page, width: PAGE_WIDTH }).catch(
    (error: unknown) => {
      throw new Error(`page ${page} of ${name} could not be drawn (${errorMessage(error)}).`, {
        cause: error,
      });
    },
  );
  return {
    dataUrl: pictureUrl('png', Buffer.from(png)),
    description: `page ${page} of ${name}`,
    output: markedName(path, page),
  };
}

async function screen(): Promise<PictureSource> {
  const frame = await captureScreenFrame();
  if (!frame) throw new Error('the screen could not be captured.');
  const now = new Date();
  const stamp = `${localDayKey(now)} ${clockFields(now).join('.')}`;
  return {
    dataUrl: frame.dataUrl,
    description: 'a screenshot of the screen',
    output: join(screenshotFolder(), `Screenshot ${stamp} (marked).png`),
  };
}

async function pictureFile(written: string): Promise<PictureSource> {
  const name = basename(resolvePath(written));
  const type = IMAGE_TYPES.get(extname(name).toLowerCase());
  if (!type) {
    throw new Error(
      `${name} is not a picture this can mark up (PNG, JPEG, WebP, GIF or BMP). For a PDF pass "pdf" and "page".`,
    );
  }
  const path = await readable(written);
  const { size } = await stat(path);
  if (size > MAX_BYTES) throw new Error(`${name} is too large to mark up (${Math.round(size / MIB)} MB).`);
  const dataUrl = `data:${type};base64,${(await readFile(path)).toString('base64')}`;
  return { dataUrl, description: name, output: markedName(path), path };
}

/** Throws a reason that the model can act on. */
export function findSource({ image, pdf, page }: UnknownRecord): Promise<PictureSource> {
  const [picture, document] = [asTrimmed(image), asTrimmed(pdf)];
  if (document) return pdfPage(document, page);
  return isScreen(picture) ? screen() : pictureFile(picture);
}
