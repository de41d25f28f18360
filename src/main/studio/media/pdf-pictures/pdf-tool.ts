// The tool that takes the pictures out of a PDF, and puts a fixed one back into a copy of it.
import { randomUUID } from 'node:crypto';
import { readFile, rm } from 'node:fs/promises';
import path from 'node:path';
import { shortEnough } from '../../../abilities/files/free-name.ts';
import { platform } from '../../../../platform/current.ts';
import { onFile } from '../../../../shared/agent/step-words.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asString, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { jobFolder } from '../../../abilities/desktop/screen/capture-paths.ts';
import { askDocumentWorker } from '../../../abilities/documents/document-worker.ts';
import type { PictureFacts, TakenPicture } from '../../../abilities/documents/pdf/pictures.ts';
import { writeBytes } from '../../../abilities/files/changing/change.ts';
import { measure } from '../../../abilities/files/operation.ts';
import { showingWhatItFound, verifiedBy } from '../../../agent/tools/checked.ts';
import { num, str } from '../../../agent/tools/arguments.ts';
import { failed } from '../../../agent/tools/failure.ts';
import { fileLock } from '../../../agent/tools/sharing/resource-locks.ts';
import type { Tool, ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { scratchPath } from '../../../core/files/scratch.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { UnreadableMedia, withReadingPage } from '../recordings/reading-page.ts';

const MAX_TAKEN = 40;
const MAX_PREVIEWS = 6;
const PREVIEW_WIDTH = 512;
const JPEG_QUALITY = 0.92;

const KINDS: Record<PictureFacts['kind'], string> = {
  jpeg: 'JPEG',
  png: 'picture',
  jp2: 'JPEG 2000',
  unsupported: 'picture (cannot be taken out)',
};

const HOW_TO_FIX =
  'To fix one: edit that file (image.markup, or make a new picture), then pdf.images { "action": "replace", "pdf": the PDF, "image": its #, "with": the fixed picture }. The original PDF is never changed.';

const firstOf = (args: UnknownRecord, ...keys: string[]) =>
  keys.map((key) => str(args[key]).trim()).find(Boolean) ?? '';

function describe({ index, width, height, kind, hasMask, why }: PictureFacts): string {
  const reason = why ? ` — ${why}` : '';
  return `#${index}: ${width}x${height} ${KINDS[kind]}${hasMask ? ' with transparency' : ''}${reason}`;
}

function lineOf(picture: TakenPicture): string {
  if (picture.file) return `${describe(picture)} → ${picture.file}`;
  return describe(picture) + (picture.error ? ` — could not be taken out: ${picture.error}` : '');
}

/** A file that only claims to be a picture gets no preview. */
async function previewsOf(pictures: readonly TakenPicture[]): Promise<ToolResult['images']> {
  const files = pictures.flatMap(({ file, kind }) => (file && kind !== 'jp2' ? [file] : []));
  if (files.length === 0) return [];
  return withReadingPage(async (page) => {
    const images = [];
    for (const file of files) {
      if (images.length === MAX_PREVIEWS) break;
      const shown = await page.ask('shrinkPicture', page.grant(file), PREVIEW_WIDTH).catch(() => '');
      if (shown) images.push({ dataUrl: asString(shown), detail: 'low' as const });
    }
    return images;
  });
}

async function takeOut(pdf: string, args: UnknownRecord, runId: string | undefined): Promise<ToolResult> {
  const name = path.basename(pdf);
  const documents = platform().app.paths.documents;
  const folder = path.join(jobFolder(runId, documents), `${shortEnough(path.parse(pdf).name)} pictures`);
  const index = args.image == null ? undefined : num(args.image, 0);
  const { total, pictures } = await askDocumentWorker('takePictures', {
    file: pdf,
    folder,
    index,
    limit: MAX_TAKEN,
  });
  if (total === 0)
    return { ok: true, text: `"${name}" has no pictures in it (its pages are text and drawing only).` };
  if (pictures.length === 0) return failed(`there is no picture #${str(args.image)}; it has ${total}.`);

  const last = pictures.findLast(({ file }) => file)?.file;
  const stats = last === undefined ? null : await measure(last);
  return {
    ok: true,
    text: [
      `${total} picture${total === 1 ? '' : 's'} in "${name}", taken out into ${folder}:`,
      ...pictures.map(lineOf),
      HOW_TO_FIX,
    ].join('\n'),
    images: await previewsOf(pictures),
    ...(last && stats && { file: { path: last, name: path.basename(last), bytes: stats.size } }),
  };
}

async function asJpeg(file: string): Promise<Uint8Array> {
  const bytes = await readFile(file);
  if (bytes[0] === 0xff && bytes[1] === 0xd8) return bytes;
  const dataUrl = await withReadingPage((page) => page.ask('toJpeg', page.grant(file), JPEG_QUALITY)).catch(
    (error: unknown) => {
      if (!(error instanceof UnreadableMedia)) throw error;
      throw new Error(`"${path.basename(file)}" is not a picture this can read (PNG, JPEG, BMP, GIF)`, {
        cause: error,
      });
    },
  );
  return Buffer.from(asString(dataUrl).replace(/^[^,]*,/, ''), 'base64');
}

/** The new PDF waits in a temporary file, so that a large one crosses neither the worker's line nor a refusal. */
async function replace(pdf: string, args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const index = num(args.image, 0);
  const { total, picture } = await askDocumentWorker('pictureIn', { file: pdf, index });
  if (!picture) return failed(`pass "image": the picture's # from pdf.images list (it has ${total}).`);
  const given = firstOf(args, 'with', 'replacement', 'picture');
  if (!given) return failed('pass "with": the fixed picture to put in its place.');
  const out = str(args.out).trim();
  const target = out ? resolvePath(out) : `${pdf.replace(/\.pdf$/, '')} (fixed).pdf`;
  if (path.resolve(target).toLowerCase() === path.resolve(pdf).toLowerCase())
    return failed('the fixed PDF is written as a new file; give "out" a different name.');

  const waiting = scratchPath(`${randomUUID()}.pdf`);
  try {
    const jpeg = await asJpeg(resolvePath(given));
    const size = await askDocumentWorker('replacePicture', { file: pdf, index, jpeg, to: waiting });
    const written = await writeBytes(target, await readFile(waiting), context);
    if (!written.ok) return written;
    return {
      ...written,
      text: `picture #${index} replaced (${picture.width}x${picture.height} → ${size.width}x${size.height}); the fixed PDF is ${target}, read back with the new picture in it. The original is unchanged. Open it with files.open to show the person.`,
    };
  } catch (error) {
    return failed(errorMessage(error));
  } finally {
    await rm(waiting, { force: true });
  }
}

async function run(args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const pdf = resolvePath(firstOf(args, 'pdf', 'path', 'file'));
  if (!/\.pdf$/i.test(pdf)) return failed(String.raw`which PDF? pass { "pdf": "C:\\…\\file.pdf" }`);
  const action = str(args.action, 'list').trim().toLowerCase() || 'list';
  if (!['list', 'extract', 'replace'].includes(action))
    return failed('"action" is list, extract or replace.');
  if (!(await measure(pdf))?.isFile()) return failed(`could not read "${pdf}" — there is no such file`);
  return action === 'replace'
    ? replace(pdf, args, context)
    : takeOut(pdf, args, context.runId).catch((error: unknown) => failed(errorMessage(error)));
}

export const pdfTool: Tool = {
  name: 'pdf.images',
  summary: serverPrompt('tool.pdf.images', 1),
  args: String.raw`{ "action": "list" | "extract" | "replace", "pdf": "C:\\…\\report.pdf", "image"?: 2, "with"?: "C:\\…\\fixed.png", "out"?: "C:\\…\\report (fixed).pdf" }`,
  step: onFile('work on the pictures of "{name}"', 'work on the pictures of a file', 'pdf'),
  actionClass: 'write',
  lane: 'quiet',
  timeoutMs: 240_000,
  paths: ['pdf', 'path', 'file', 'with', 'replacement', 'picture', 'out'],
  lock: fileLock('out', 'pdf', 'path', 'file'),
  app: 'none',
  sends: 'none',
  ...verifiedBy('the fixed PDF is read back with the new picture in it', showingWhatItFound(run)),
};
