// The reader for each format other than PDF, by its extension.
import type { ExtractedText } from '../extracted-text.ts';
import { fromDocx, fromOpenDocument, fromPptx } from './office.ts';
import { fromRtf } from './rtf.ts';
import { decodePage, fromEpub, fromHtml } from './web-page.ts';
import { fromXlsx } from './workbook.ts';

type Reader = (bytes: Buffer, kind: string, isForListener?: boolean) => ExtractedText;

const fromHtmlBytes: Reader = (bytes, kind) => fromHtml(decodePage(bytes), kind);

export const READERS: ReadonlyMap<string, Reader> = new Map([
  ['docx', (bytes, _, isForListener) => fromDocx(bytes, isForListener)],
  ['xlsx', (bytes, _, isForListener) => fromXlsx(bytes, isForListener)],
  ['pptx', (bytes, _, isForListener) => fromPptx(bytes, isForListener)],
  ['odt', fromOpenDocument],
  ['ods', fromOpenDocument],
  ['odp', fromOpenDocument],
  ['rtf', fromRtf],
  ['epub', fromEpub],
  ['html', fromHtmlBytes],
  ['htm', fromHtmlBytes],
  ['xhtml', fromHtmlBytes],
]);
