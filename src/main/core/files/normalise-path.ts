// The form in which paths are compared. Windows accepts many spellings of one path, and all must come out the same.
import { trimEndOf } from '../../../shared/text/spacing.ts';

const DEVICE_UNC_PREFIX = /^\\\\[?.]\\UNC\\/i;
const DEVICE_PREFIX = /^\\\\[?.]\\/;
const DRIVE = /^[a-z]:$/i;
/** `\\.\PhysicalDrive0` and its like: a disk, a pipe or a volume, and no file on a drive. */
const DEVICE = /^\\\\[?.]\\(?![a-z]:(?:\\|$)|UNC\\)/i;
/** A Windows computer shares its drives and its system folder with its administrators, itself among them. */
const ADMIN_SHARE = /^\\\\[^\\]+\\(?:([a-z])|admin)\$(?=\\|$)/i;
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
  /** It names a device and no file. */
  device: boolean;
}

export function isNetworkPath(path: string): boolean {
  return /^\\\\(?![?.]\\(?!UNC\\))/i.test(path.trim().replaceAll('/', '\\'));
}

function plainSegment(segment: string): string {
  const colon = segment.indexOf(':');
  return trimEndOf(colon > 0 ? segment.slice(0, colon) : segment, /[. ]/);
}

export function normalisePath(text: string): NormalisedPath {
  const written = text.trim().replaceAll('/', '\\');
  const path = written
    .replace(DEVICE_UNC_PREFIX, '\\\\')
    .replace(DEVICE_PREFIX, '')
    .replace(ADMIN_SHARE, (_share, drive?: string) => (drive ? `${drive}:` : String.raw`c:\windows`));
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
    device: DEVICE.test(written),
    stream: segments.some((segment) => segment.includes(':')),
  };
}

/** Both in the `full` form. A folder counts as lying within itself. */
export function liesWithin(full: string, folder: string): boolean {
  return full === folder || full.startsWith(`${folder}\\`);
}
