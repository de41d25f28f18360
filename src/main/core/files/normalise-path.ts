// The form in which paths are compared. Windows accepts many spellings of one path, and all must come out the same.
import { trimEndOf } from '../../../shared/text/spacing.ts';

const DEVICE_UNC_PREFIX = /^\\\\[?.]\\UNC\\/i;
const DEVICE_PREFIX = /^\\\\[?.]\\/;
const DRIVE = /^[a-z]:$/i;
const SHORT_NAME = /^[^.\\]{1,6}~\d{1,3}(?:\.[^.\\]{1,3})?$/;

export interface NormalisedPath {
  /** Lower case, with backslashes. */
  full: string;
  parts: string[];
  base: string;
  ext: string;
  /** Some segment is an 8.3 short name. */
  shortened: boolean;
  /** It names an alternate data stream. */
  stream: boolean;
}

function plainSegment(segment: string): string {
  const colon = segment.indexOf(':');
  return trimEndOf(colon > 0 ? segment.slice(0, colon) : segment, /[. ]/);
}

export function normalisePath(text: string): NormalisedPath {
  const path = text
    .trim()
    .replaceAll('/', '\\')
    .replace(DEVICE_UNC_PREFIX, '\\\\')
    .replace(DEVICE_PREFIX, '');
  const leadingEmpty = path.startsWith('\\\\') ? ['', ''] : path.startsWith('\\') ? [''] : [];
  const segments = path.toLowerCase().split('\\');
  const drive = DRIVE.test(segments[0] ?? '') ? segments.splice(0, 1) : [];
  const parts = [...leadingEmpty, ...drive, ...segments.map(plainSegment).filter(Boolean)];
  const base = parts.at(-1) ?? '';
  const dot = base.lastIndexOf('.');
  return {
    full: parts.join('\\'),
    parts,
    base,
    ext: dot > 0 ? base.slice(dot) : '',
    shortened: parts.some((part) => SHORT_NAME.test(part)),
    stream: segments.some((segment) => segment.includes(':')),
  };
}

/** Both in the `full` form. A folder counts as lying within itself. */
export function liesWithin(full: string, folder: string): boolean {
  return full === folder || full.startsWith(`${folder}\\`);
}
