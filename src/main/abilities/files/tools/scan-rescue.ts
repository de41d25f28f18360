// A PDF without a usable text layer is not given up on: its pages are read by OCR, or shown to the model as pictures.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { askDocumentWorker } from '../../documents/document-worker.ts';
import { CUSTOM_ENCODING, NO_TEXT_LAYER } from '../../documents/extracted-text.ts';
import { pdfTextByOcr } from '../../documents/ocr/windows-ocr.ts';
import { refuse } from '../../../core/files/guard.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';

const SCAN_PAGES_PER_CALL = 6;

async function asPictures(path: string, failure: ToolResult): Promise<ToolResult> {
  const withAdvice = (advice: string) => ({ ...failure, text: `${failure.text} ${advice}` });
  try {
    // One more than is shown, to know whether there are more.
    const { pictures, unsupported } = await askDocumentWorker('scannedPictures', {
      file: path,
      limit: SCAN_PAGES_PER_CALL + 1,
    });
    if (pictures.length === 0) {
      const why =
        unsupported.length > 0
          ? `Its pages are stored as ${unsupported.join(', ')}, which this cannot decode. `
          : '';
      return withAdvice(`${why}Open it (files.open) and read it from screen.capture instead.`);
    }
    const shown = pictures.slice(0, SCAN_PAGES_PER_CALL);
    const more = pictures.length > shown.length ? ` of more than ${SCAN_PAGES_PER_CALL}` : '';
    return {
      ok: true,
      text: `${path} is a scan with no text layer, so here are its pages as pictures — ${shown.length}${more}, in order. Read the words off them; do not open the file in a viewer.`,
      images: shown.map((dataUrl) => ({ dataUrl, detail: 'high' })),
    };
  } catch (error) {
    return withAdvice(
      `(Its pages could not be taken out as pictures: ${errorMessage(error)}. Open it and use screen.capture.)`,
    );
  }
}

export async function orScannedPages(written: string, result: ToolResult): Promise<ToolResult> {
  const isScan = result.text.includes(NO_TEXT_LAYER.text);
  if (result.ok || !(isScan || result.text.includes(CUSTOM_ENCODING.text))) return result;
  const path = resolvePath(written);
  // A refusal quotes the path, and a path can be made to hold those words.
  if (!path.toLowerCase().endsWith('.pdf') || refuse(path)) return result;

  const read = await pdfTextByOcr(path);
  if (!read) return isScan ? asPictures(path, result) : result;
  const rest =
    read.total > read.read
      ? ` (pages 1-${read.read} of ${read.total}; say which pages you need for the rest)`
      : '';
  return {
    ok: true,
    text: `${path}: its text layer is unusable, so these words were read off its pages${rest}.\n\n${read.text}`,
  };
}
