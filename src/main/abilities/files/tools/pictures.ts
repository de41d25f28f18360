// Shows the model a picture file, scaled down to what it needs.
import { readFile, stat } from 'node:fs/promises';
import { extname } from 'node:path';
import { platform } from '../../../../platform/current.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { failed } from '../../../agent/tools/failure.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { declaredPixels, MAX_PIXELS } from '../../documents/pictures/picture-size.ts';
import { photoDate } from '../browsing/photo-date.ts';
import { binarySize, onVetted } from '../operation.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';

const IMAGE_SUFFIXES = wordSet('.png .jpg .jpeg .gif .bmp .webp .ico .avif');
const SHOWN_WIDTH = 1280;
const JPEG_QUALITY = 82;
const MAX_FILE_BYTES = 200 * 1024 * 1024;

async function decode(path: string) {
  const stats = await stat(path);
  if (!stats.isFile()) return null;
  if (stats.size > MAX_FILE_BYTES) throw new Error(`it is ${binarySize(stats.size)}, too large to show`);
  const bytes = await readFile(path);
  if (declaredPixels(bytes) > MAX_PIXELS) throw new Error('it has too many pixels to show');
  return platform().images.decode(bytes);
}

async function show(path: string): Promise<ToolResult> {
  const picture = await decode(path);
  if (!picture)
    return failed(
      `"${path}" could not be decoded as an image — it may be corrupt, or a format this cannot read.`,
    );
  const { width, height } = picture.size;
  const shown =
    width > SHOWN_WIDTH
      ? picture.resize({
          width: SHOWN_WIDTH,
          height: Math.max(1, Math.round((height * SHOWN_WIDTH) / width)),
        })
      : picture;
  const shrunk = shown === picture ? '' : `, shown at ${shown.size.width}x${shown.size.height}`;
  const dataUrl = `data:image/jpeg;base64,${(await shown.toJpeg(JPEG_QUALITY)).toString('base64')}`;
  const taken = await photoDate(path);
  const when = taken ? `, taken ${taken}` : '';
  return {
    ok: true,
    text: `${path} — ${width}x${height}${shrunk}${when}`,
    images: [{ dataUrl, detail: 'high' }],
  };
}

export async function showPicture(written: string): Promise<ToolResult> {
  if (!resolvePath(written)) return failed('which file? pass a path');
  return onVetted(written, undefined, async (path) => {
    if (IMAGE_SUFFIXES.has(extname(path).toLowerCase())) {
      return show(path).catch((error: unknown) =>
        failed(`could not read "${path}" — ${errorMessage(error)}`),
      );
    }
    return failed(
      `"${path}" is not an image this can read. HINT: for a document use files.read or files.markdown, which handle PDF, Word, Excel, PowerPoint and the rest.`,
    );
  });
}
