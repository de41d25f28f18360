// Where a picture that the agent took is kept, and what it is called.
import { isAbsolute, join } from 'node:path';
import { asTrimmed, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { clockFields, localDayKey } from '../../../../shared/basics/time.ts';
import { cutText } from '../../../../shared/text/cut.ts';

export type CaptureKind = 'screen' | 'window' | 'page';

const NAME_PREFIXES: Record<CaptureKind, string> = { screen: 'Screen', window: 'Window', page: 'Page' };
const LABEL_LENGTH = 48;
const RUN_TAG_LENGTH = 8;

const UNFIT_FOR_NAMES = /[<>:"/\\|?*\p{Cc}\s]+/gu;
const MEANS_JOB_FOLDER = /^(?:true|yes|job)$/i;
const HOME_PREFIX = /^~(?:$|[\\/])/;
const DRIVE_PREFIX = /^[a-z]:[\\/]/i;
const PICTURE_SUFFIX = /\.(?:png|jpe?g|webp)$/i;

export interface CapturePlace {
  runId?: string;
  documents: string;
  home: string;
  kind: CaptureKind;
  label: string;
  extension: string;
  at?: Date;
}

/** The folder for the files of one run. */
export function jobFolder(runId: string | undefined, documents: string, at = new Date()): string {
  const tag = (runId ?? '').replace(/[^a-z\d]/gi, '').slice(0, RUN_TAG_LENGTH) || 'now';
  return join(documents, 'Dorvane', 'Jobs', `${localDayKey(at)} ${tag}`);
}

/** "Window - Untitled - Notepad 2025-03-01 142233.png". Unique only to the second. */
function captureName(kind: CaptureKind, label: string, extension: string, at = new Date()): string {
  const fitLabel = cutText(label.replace(UNFIT_FOR_NAMES, ' ').trim(), LABEL_LENGTH).replace(/[. ]+$/, '');
  const title = [NAME_PREFIXES[kind], fitLabel].filter(Boolean).join(' - ');
  const suffix = extension.replace(/^\./, '').toLowerCase() || 'png';
  return `${title} ${localDayKey(at)} ${clockFields(at).join('')}.${suffix}`;
}

/** The place that a call's `save` argument names. None when the picture goes into the job's folder. */
export function placeToSave({ save }: UnknownRecord): string[] {
  const written = asTrimmed(save);
  const elsewhere = [HOME_PREFIX, DRIVE_PREFIX, /\.\./].some((sign) => sign.test(written));
  return elsewhere || isAbsolute(written) ? [written] : [];
}

/** The path that a tool's `save` argument means; null when the picture is not to be saved. */
export function captureTarget(save: unknown, place: CapturePlace): string | null {
  const { runId, documents, home, kind, label, extension, at } = place;
  const folder = jobFolder(runId, documents, at);
  const name = captureName(kind, label, extension, at);
  const written = typeof save === 'string' ? save.trim() : '';
  if (save === true || MEANS_JOB_FOLDER.test(written)) return join(folder, name);
  if (!written) return null;

  const expanded = HOME_PREFIX.test(written) ? join(home, written.slice(2)) : written;
  const path = isAbsolute(expanded) || DRIVE_PREFIX.test(expanded) ? expanded : join(folder, expanded);
  if (written === '~' || /[\\/]$/.test(written)) return join(path, name);
  return PICTURE_SUFFIX.test(path) ? path : `${path}.${extension}`;
}
