// A PDF without a usable text layer is not given up on: its pages are read by OCR, or shown to the model as pictures.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { askDocumentWorker } from '../../documents/document-worker.ts';
import { CUSTOM_ENCODING, NO_TEXT_LAYER } from '../../documents/extracted-text.ts';
import { pdfTextByOcr } from '../../documents/ocr/windows-ocr.ts';
import { refuse } from '../../../core/files/guard.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';

const PAGES_SHOWN = 6;
const PAGE_WIDTH = 1600;

const lookAt = (page: number) => `image.markup { "pdf": …, "page": ${page} }`;

async function asPictures(path: string, failure: ToolResult): Promise<ToolResult> {
  try {
    const { pages, pageCount } = await askDocumentWorker('drawFirstPages', {
      file: path,
      most: PAGES_SHOWN,
      width: PAGE_WIDTH,
    });
    const rest =
      pageCount > pages.length ? ` Look at each of the others with ${lookAt(pages.length + 1)}.` : '';
    return {
      ok: true,
      text: `${path} has no text that could be read, so here are its pages as pictures — ${pages.length} of ${pageCount}, in order. Read the words off them; do not open the file in a viewer.${rest}`,
      images: pages.map((page) => ({
        dataUrl: `data:image/jpeg;base64,${Buffer.from(page).toString('base64')}`,
        detail: 'high',
      })),
    };
  } catch (error) {
    return {
      ...failure,
      text: `${failure.text} (Its pages could not be drawn: ${errorMessage(error)}. Open it and use screen.capture.)`,
    };
  }
}

export async function orScannedPages(written: string, result: ToolResult): Promise<ToolResult> {
  const isUnreadable = [NO_TEXT_LAYER, CUSTOM_ENCODING].some(({ text }) => result.text.includes(text));
  if (result.ok || !isUnreadable) return result;
  const path = resolvePath(written);
  // A refusal quotes the path, and a path can be made to hold those words.
  if (!path.toLowerCase().endsWith('.pdf') || refuse(path)) return result;

  const read = await pdfTextByOcr(path);
  if (!read) return asPictures(path, result);
  const rest = read.total > read.read ? ` (pages 1-${read.read} of ${read.total})` : '';
  return {
    ok: true,
    // Windows reads Arabic only where it has that language, and gives other letters elsewhere.
    text: `${path}: its text layer is unusable, so these words were read off its pages${rest}. Where they make no sense, and for the rest, look at a page itself with ${lookAt(1)}.\n\n${read.text}`,
  };
}
