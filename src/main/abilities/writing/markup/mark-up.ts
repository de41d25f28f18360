// image.markup: points things out on a picture, and saves the result as a new one.
import { writeFile } from 'node:fs/promises';
import { basename } from 'node:path';
import { platform } from '../../../../platform/current.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asTrimmed, toText, type UnknownRecord } from '../../../../shared/basics/records.ts';
import type { Size } from '../../../../shared/geometry/rect.ts';
import { said } from '../../../../shared/language/said.ts';
import { counted, quotedList } from '../../../../shared/text/strings.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { makeFolderFor } from '../../../core/files/folder-for.ts';
import { refuseChange } from '../../../core/files/guard.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { pictureUrl } from '../../desktop/screen/capture.ts';
import { ocrBoxes } from '../../documents/ocr/windows-ocr.ts';
import { writeUnderFreeName } from '../../files/free-name.ts';
import { withDrawingPage, type DrawingPage } from './drawing-page.ts';
import { markedName, normaliseMarks, type MarkShape, type TextBox } from './marks.ts';
import { findSource, withTemporaryFile, type PictureSource } from './sources.ts';

const ACCEPTED = ['image', 'pdf', 'page', 'marks', 'units', 'out'];
const MAX_SIDE = 8000;
const PREVIEW = { width: 1024, quality: 75 };
/** Formats that the text recognition of Windows opens. */
const RECOGNISED = /\.(?:png|jpe?g|bmp|gif|tiff?)$/i;

/** Null when all is well. */
function argumentProblem(args: UnknownRecord): string | null {
  const foreign = Object.keys(args).filter(
    (name) => !ACCEPTED.includes(name) && args[name] != null && args[name] !== '',
  );
  if (foreign.length > 0) {
    const names = quotedList(foreign);
    return `image.markup does not take ${names} (it takes ${ACCEPTED.join(', ')})`;
  }
  return asTrimmed(args.image) || asTrimmed(args.pdf)
    ? null
    : 'say what to mark up — "image": a path, or "screenshot" for the screen now; or "pdf": a path with "page".';
}

async function boxesFor({ path, dataUrl }: PictureSource): Promise<TextBox[]> {
  if (path && RECOGNISED.test(path)) return (await ocrBoxes(path)).boxes ?? [];
  const [head = '', data = ''] = dataUrl.split(',');
  const name = head.includes('image/png') ? 'picture.png' : 'picture.jpg';
  return withTemporaryFile(name, async (file) => {
    await writeFile(file, data, 'base64');
    return (await ocrBoxes(file)).boxes ?? [];
  });
}

/** Throws every problem in one sentence. */
async function shapesFor(args: UnknownRecord, source: PictureSource, size: Size): Promise<MarkShape[]> {
  const units = toText(args.units).toLowerCase() === 'px' ? 'px' : 'percent';
  let read = normaliseMarks(args.marks, size, { units });
  if (read.needsText) read = normaliseMarks(args.marks, size, { units, boxes: await boxesFor(source) });
  const { shapes, problems } = read;
  if (problems.length === 0 && shapes.length > 0) return shapes;
  const reasons = problems.map(({ index, problem }) =>
    index < 0 ? problem : `mark ${index + 1}: ${problem}`,
  );
  throw new Error(
    `${reasons.join('; ') || 'no marks to draw'}. Coordinates are percent of the picture (0-100 across, 0-100 down) unless "units": "px".`,
  );
}

/** Always a PNG, and never the picture itself. */
function outputFor(out: unknown, { output, path }: PictureSource): string {
  const asked = resolvePath(asTrimmed(out)) || output;
  const wanted = /\.png$/i.test(asked) ? asked : `${asked.replace(/\.[^./\\]*$/, '')}.png`;
  return path && wanted.toLowerCase() === path.toLowerCase() ? markedName(path) : wanted;
}

function countShapes(shapes: readonly MarkShape[]): string {
  const groups = Map.groupBy(shapes, ({ kind }) => kind);
  return Array.from(groups, ([kind, { length }]) =>
    counted(length, kind, kind === 'box' ? 'boxes' : undefined),
  ).join(', ');
}

async function previewOf(png: Buffer): Promise<ToolResult['images']> {
  const picture = await platform().images.decode(png);
  if (!picture) return undefined;
  const { width, height } = picture.size;
  const scale = Math.min(1, PREVIEW.width / width);
  const shown =
    scale < 1 ? picture.resize({ width: PREVIEW.width, height: Math.max(1, height * scale) }) : picture;
  return [{ dataUrl: pictureUrl('jpeg', await shown.toJpeg(PREVIEW.quality)), detail: 'high' }];
}

const hasMarks = ({ marks }: UnknownRecord) => (Array.isArray(marks) ? marks.length > 0 : Boolean(marks));

async function drawAndSave(
  args: UnknownRecord,
  source: PictureSource,
  page: DrawingPage,
): Promise<ToolResult> {
  const { size } = page;
  if (!size) return failed('the picture could not be read.');
  const sides = `${size.width}×${size.height}`;
  if (Math.max(size.width, size.height) > MAX_SIDE)
    return failed(`the picture is ${sides}; the most this draws on is ${MAX_SIDE} a side.`);
  const shapes = await shapesFor(args, source, size);
  const wanted = outputFor(args.out, source);
  const refusal = refuseChange(wanted);
  if (refusal) return failed(refusal);
  const png = await page.draw(shapes);
  await makeFolderFor(wanted);
  const path = await writeUnderFreeName(wanted, png);
  return {
    ...succeeded(
      `Marked up ${source.description} with ${countShapes(shapes)} and saved it as a new picture: ${path} (${sides}). The original is unchanged. Look at the preview to check every mark is where it should be; if one is off, call again with corrected coordinates on the same source.`,
    ),
    images: await previewOf(png),
    file: { path, name: basename(path), bytes: png.length },
  };
}

export async function markUpPicture(args: UnknownRecord, { progress }: ToolContext): Promise<ToolResult> {
  progress(said('Marking up the picture'));
  const problem = argumentProblem(args);
  if (problem) return failed(problem);
  try {
    const source = await findSource(args);
    if (!hasMarks(args)) {
      const [, data = ''] = source.dataUrl.split(',');
      const images = await previewOf(Buffer.from(data, 'base64'));
      return images
        ? { ...succeeded(`Here is ${source.description}.`), images }
        : failed('the picture could not be read.');
    }
    return await withDrawingPage(source.dataUrl, (page) => drawAndSave(args, source, page));
  } catch (error) {
    return failed(errorMessage(error));
  }
}
