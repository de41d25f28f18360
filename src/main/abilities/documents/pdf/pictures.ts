// The pictures inside a PDF, taken out as files or replaced. It runs in the documents worker.
import { mkdir, readFile, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { extractImage, findImages, type PdfImage } from './raw/images.ts';
import { replaceImage } from './raw/replace-image.ts';

export type PictureFacts = Pick<PdfImage, 'index' | 'width' | 'height' | 'kind' | 'hasMask' | 'why'>;

export interface TakenPicture extends PictureFacts {
  /** Where it now lies. */
  file?: string;
  /** Why it could not be taken out. */
  error?: string;
}

async function readPdf(file: string): Promise<Buffer> {
  const bytes = await readFile(file);
  if (bytes.toString('latin1', 0, 5) !== '%PDF-') throw new Error(`"${path.basename(file)}" is not a PDF`);
  return bytes;
}

const factsOf = ({ index, width, height, kind, hasMask, why }: PdfImage): PictureFacts => ({
  index,
  width,
  height,
  kind,
  hasMask,
  ...(why && { why }),
});

async function takeOut(bytes: Buffer, image: PdfImage, folder: string): Promise<TakenPicture> {
  const facts = factsOf(image);
  if (image.kind === 'unsupported') return facts;
  try {
    const { ext, bytes: picture } = extractImage(bytes, image);
    const file = path.join(folder, `picture ${image.index}.${ext}`);
    await writeFile(file, picture);
    return { ...facts, file };
  } catch (error) {
    return { ...facts, error: errorMessage(error) };
  }
}

/** `index` asks for one alone. `total` counts all that the PDF holds. */
export async function takePictures(request: {
  file: string;
  folder: string;
  index?: number;
  limit: number;
}): Promise<{ total: number; pictures: TakenPicture[] }> {
  const { file, folder, index, limit } = request;
  const bytes = await readPdf(file);
  const all = findImages(bytes);
  const wanted = all.filter((image) => index === undefined || image.index === index).slice(0, limit);
  if (wanted.length > 0) await mkdir(folder, { recursive: true });
  const pictures: TakenPicture[] = [];
  for (const image of wanted) pictures.push(await takeOut(bytes, image, folder));
  return { total: all.length, pictures };
}

export async function pictureIn(request: {
  file: string;
  index: number;
}): Promise<{ total: number; picture?: PictureFacts }> {
  const all = findImages(await readPdf(request.file));
  const found = all.find(({ index }) => index === request.index);
  return { total: all.length, ...(found && { picture: factsOf(found) }) };
}

/** Writes the new PDF to `to`, once it has been read back with the new picture in it. */
export async function replacePicture(request: {
  file: string;
  index: number;
  jpeg: Uint8Array;
  to: string;
}): Promise<{ width: number; height: number }> {
  const { file, index, jpeg, to } = request;
  const bytes = await readPdf(file);
  const image = findImages(bytes).find((each) => each.index === index);
  if (!image) throw new Error(`there is no picture #${index}`);
  const fixed = replaceImage(bytes, image, Buffer.from(jpeg));
  const now = findImages(fixed).find(({ obj }) => obj === image.obj);
  if (now?.kind !== 'jpeg')
    throw new Error('the fixed PDF did not read back with the new picture in it, so it was not saved.');
  await writeFile(to, fixed, { mode: 0o600 });
  return { width: now.width, height: now.height };
}
