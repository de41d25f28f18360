// Lists the fields of a PDF form and saves a filled copy. A form on the web is downloaded first.
import { readFile, stat } from 'node:fs/promises';
import { join, parse } from 'node:path';
import { said } from '../../../../shared/language/said.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { quotedList } from '../../../../shared/text/strings.ts';
import { isWebLink } from '../../../../shared/text/web-link.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { outsideUrl } from '../../../core/net/addresses.ts';
import { readWhole } from '../../../core/net/read-body.ts';
import { askDocumentWorker } from '../../documents/document-worker.ts';
import { backUpAndWrite, confirmed, fileAt } from '../changing/change.ts';
import { replaceForbidden } from '../free-name.ts';
import { measure, onVetted } from '../operation.ts';
import { refuseChange, type FileOpOptions } from '../../../core/files/guard.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';

const MAX_BYTES = 40 * 1024 * 1024;
const DOWNLOAD_TIMEOUT_MS = 30_000;
const MAX_LISTED = 400;
const PDF_NAME = /\.pdf$/i;

/** Rethrows with the beginning of a sentence before the message. */
const explained = (lead: string) => (error: unknown) => {
  throw new Error(`${lead}: ${errorMessage(error)}`);
};

function downloadName(url: string): string {
  const segment = new URL(url).pathname.split('/').at(-1) ?? '';
  const name =
    replaceForbidden(
      orElse(() => decodeURIComponent(segment), segment),
      '_',
    ) || 'form';
  return PDF_NAME.test(name) ? name : `${name}.pdf`;
}

/** The saved file, or the failure. */
async function download(url: string, options?: FileOpOptions): Promise<string | ToolResult> {
  const response = await fetch(outsideUrl(url), { signal: AbortSignal.timeout(DOWNLOAD_TIMEOUT_MS) });
  if (!response.ok) return failed(`${url} answered ${response.status}.`);
  const bytes = await readWhole(response, MAX_BYTES);
  if (!bytes) return failed(`${url} is over 40 MB.`);
  if (bytes.toString('latin1', 0, 5) !== '%PDF-')
    return failed(`${url} is not a PDF file (it may be a page that links to one).`);

  const path = resolvePath(`~/Downloads/${downloadName(url)}`);
  const reason = refuseChange(path, options);
  if (reason) return failed(reason);
  // Listing a form and then filling it downloads it twice.
  const isThere = (await measure(path))?.size === bytes.byteLength && bytes.equals(await readFile(path));
  if (!isThere) await backUpAndWrite(path, bytes, options);
  return path;
}

async function withForm(
  pathOrUrl: string,
  options: FileOpOptions | undefined,
  use: (path: string) => Promise<ToolResult>,
): Promise<ToolResult> {
  const given = pathOrUrl.trim();
  const source = isWebLink(given)
    ? await download(given, options).catch((error: unknown) =>
        failed(`could not download ${given}: ${errorMessage(error)}`),
      )
    : given;
  if (typeof source !== 'string') return source;
  return onVetted(source, options, async (path) => {
    if (!PDF_NAME.test(path)) return failed(`${path} is not a PDF.`);
    const { size } = await stat(path).catch(explained(`could not open ${path}`));
    return size > MAX_BYTES ? failed(`${path} is over 40 MB.`) : use(path);
  });
}

export function pdfFields(pathOrUrl: string, options?: FileOpOptions): Promise<ToolResult> {
  return withForm(pathOrUrl, options, async (path) => {
    const lines = await askDocumentWorker('describeFields', path).catch(explained(`could not open ${path}`));
    if (lines.length === 0) {
      return succeeded(
        `${path} has no fillable fields. It is a flat PDF: write on it with a PDF editor, or make a new document only if the person agrees.`,
      );
    }
    const heading = `${path} — ${lines.length} field(s). Use the names exactly as written with pdf.fill.`;
    return succeeded([heading, ...lines.slice(0, MAX_LISTED)].join('\n'));
  });
}

function filledName(path: string): string {
  const { dir, name } = parse(path);
  return join(dir, `${name.replace(/ \(filled\)$/i, '')} (filled).pdf`);
}

function nothingFilled(notFound: readonly string[], problems: readonly string[]): ToolResult {
  const names = quotedList(notFound);
  const unknown = names && `No field named ${names} — read the names with pdf.fields.`;
  return failed(['nothing was filled.', unknown, problems.join('; ')].filter(Boolean).join(' '));
}

export function pdfFill(
  pathOrUrl: string,
  values: UnknownRecord,
  saveAs?: string,
  options?: FileOpOptions,
): Promise<ToolResult> {
  return withForm(pathOrUrl, options, async (path) => {
    const form = await askDocumentWorker('fillForm', { file: path, values }).catch(
      explained(`could not open ${path}`),
    );
    const { filled, notFound, problems, unclear, saved } = form;
    if (!saved) return nothingFilled(notFound, problems);

    const save = async (target: string): Promise<ToolResult> => {
      if ('error' in saved) return failed(`could not save ${target}: ${saved.error}`);
      // The filled copy is the tool's own. Any other file that is already there is the person's to give up.
      const replacesOther = target !== filledName(path) && (await measure(target));
      const detail = said('Overwrite {path} with the filled form.', { path: target });
      const declined = replacesOther && (await confirmed({ action: 'write', path: target, detail }, options));
      if (declined) return declined;
      const backup = await backUpAndWrite(target, saved.bytes, options).catch(
        explained(`could not save ${target}`),
      );
      const unknown =
        notFound.length > 0
          ? ` Not found (check the exact names with pdf.fields): ${notFound.join(', ')}.`
          : '';
      const unfilled = problems.length > 0 ? ` Could not fill: ${problems.join('; ')}.` : '';
      const unseen =
        unclear.length > 0 ? ` Filled, but not seen on the page as given: ${unclear.join('; ')}.` : '';
      const done = `Filled ${filled} field(s) in the original form and saved ${target}.${unknown}${unfilled}${unseen}${backup}`;
      return { ...succeeded(done), ...(await fileAt(target)) };
    };
    return onVetted(saveAs || filledName(path), options, save, refuseChange);
  });
}
