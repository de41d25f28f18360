// The answer of the OCR script.
import {
  asRecord,
  asString,
  isRecord,
  parseJson,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';

interface OcrBox {
  text: string;
  /** In the picture's pixels, from its top-left corner. */
  x: number;
  y: number;
  w: number;
  h: number;
}

export interface OcrAnswer {
  ok: boolean;
  /** Of the whole document, not only the pages that were read. */
  pageCount: number;
  pages: { page: number; text: string }[];
  boxes?: OcrBox[];
  error?: string;
}

export function ocrFailure(error: string): OcrAnswer {
  return { ok: false, pageCount: 0, pages: [], error };
}

/** PowerShell writes a list of one as that one. */
const records = (value: unknown): UnknownRecord[] => [value].flat().map(asRecord);
const number = (value: unknown) => Number(value ?? NaN);

export function parseOcrAnswer(text: string): OcrAnswer {
  const answer = parseJson(text.replace(/^\uFEFF/, ''));
  if (!isRecord(answer)) return ocrFailure('the reader gave no answer');
  const pages = records(answer.pages)
    .map((entry) => ({ page: number(entry.page), text: asString(entry.text) }))
    .filter(({ page }) => Number.isInteger(page) && page > 0)
    .sort((first, second) => first.page - second.page);
  const boxes = records(answer.boxes)
    .map((box) => ({
      text: asString(box.text),
      x: number(box.x),
      y: number(box.y),
      w: number(box.w),
      h: number(box.h),
    }))
    .filter((box) => box.text && [box.x, box.y, box.w, box.h].every(Number.isFinite));
  const error = asString(answer.error);
  return {
    ok: answer.ok === true,
    pageCount: number(answer.pageCount) || pages.length,
    pages,
    ...(boxes.length > 0 && { boxes }),
    ...(error && { error }),
  };
}
