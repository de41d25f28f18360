// Converts a document to a Markdown file.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { failed } from '../../../agent/tools/failure.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { canExtract, extractText } from '../../documents/extract.ts';
import { writeFile } from '../changing/change.ts';
import { onVetted } from '../operation.ts';
import type { FileOpOptions } from '../../../core/files/guard.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { orScannedPages } from './scan-rescue.ts';

const LAST_EXTENSION = /\.[^./\\]*$/;

async function convert(path: string, to: string, options: FileOpOptions): Promise<ToolResult> {
  if (!canExtract(path)) {
    return failed(
      `${path} is not one of the formats that needs converting (PDF, Word, Excel, PowerPoint, OpenDocument, RTF, HTML). If it is already text, files.read it.`,
    );
  }
  const extracted = await extractText(path).catch((error: unknown) => {
    throw new Error(`${path} could not be read — ${errorMessage(error)}`);
  });
  if (!extracted) return failed(`${path} is not a format this can convert`);
  const { text, kind, parts, empty } = extracted;
  if (empty || !text.trim())
    return orScannedPages(
      path,
      failed(`${empty ? fillPlaceholders(empty) : 'there is no text in that file'}.`),
    );

  const target = to.trim() || path.replace(LAST_EXTENSION, '.md');
  const written = await writeFile(target, text, options);
  if (!written.ok) return written;
  const what = parts ? `${kind}, ${parts} parts` : kind;
  return {
    ...written,
    text: `Converted ${path} (${what}) to ${target} — ${text.length.toLocaleString('en-US')} characters of Markdown.`,
  };
}

export async function toMarkdown(written: string, to: string, options: FileOpOptions): Promise<ToolResult> {
  if (!resolvePath(written)) return failed('which file?');
  return onVetted(written, options, (path) => convert(path, to, options));
}
