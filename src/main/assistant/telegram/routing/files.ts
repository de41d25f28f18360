// Which files are taken from the phone and which are sent back to it, and what they are called.
import { trimEndOf } from '../../../../shared/text/spacing.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import type { MessageKind, TelegramMessage } from './message.ts';

const MIB = 1024 * 1024;
const MAX_FILE_IN_BYTES = 20 * MIB;
const MAX_FILES_BACK = 5;
const MAX_FILE_BACK_BYTES = 19 * MIB;

/** What can run, install itself or be mounted. */
const REFUSED_ENDINGS = wordSet(
  `exe msi msix bat cmd com scr ps1 psm1 vbs vbe js jse wsf wsh hta lnk reg dll sys cpl jar appx appxbundle iso img vhd
  vhdx sh app dmg pkg deb rpm`,
);
const REFUSED_TYPES = wordSet(
  `application/x-msdownload application/x-msdos-program application/x-msi application/x-sh application/x-executable
  application/vnd.microsoft.portable-executable`,
);

const ENDING_BY_KIND: Partial<Record<MessageKind, string>> = { voice: '.ogg', photo: '.jpg', video: '.mp4' };
const ENDING_BY_TYPE = new Map([
  ['audio/ogg', '.ogg'],
  ['audio/mpeg', '.mp3'],
  ['audio/mp4', '.m4a'],
  ['application/pdf', '.pdf'],
  ['image/jpeg', '.jpg'],
  ['image/png', '.png'],
  ['text/plain', '.txt'],
  ['application/vnd.openxmlformats-officedocument.wordprocessingml.document', '.docx'],
  ['application/vnd.openxmlformats-officedocument.spreadsheetml.sheet', '.xlsx'],
]);

export interface ProducedFile {
  path: string;
  /** Null when it is not a file, or cannot be read. */
  bytes: number | null;
}

/** Null for a file that may come in. */
export function inboundRefusal({ file }: Pick<TelegramMessage, 'file'>): 'fileTooBig' | 'fileType' | null {
  if (!file) return null;
  if ((file.size ?? 0) > MAX_FILE_IN_BYTES) return 'fileTooBig';
  // Windows leaves out the dots and blanks at a name's end.
  const ending = /\.(\w+)$/.exec(trimEndOf(file.name, /[.\s]/))?.[1]?.toLowerCase() ?? '';
  return REFUSED_ENDINGS.has(ending) || REFUSED_TYPES.has(file.mime.toLowerCase()) ? 'fileType' : null;
}

/** With its dot, or empty. */
export function extensionFor(kind: MessageKind, name: string, mime: string): string {
  const own = /\.[a-z\d]{1,8}$/i.exec(name)?.[0].toLowerCase();
  return own ?? ENDING_BY_KIND[kind] ?? ENDING_BY_TYPE.get(mime) ?? '';
}

export function filesToSend(produced: readonly ProducedFile[]): string[] {
  const seen = new Set<string>();
  const fitting = produced.filter(({ path, bytes }) => {
    const isNew = !seen.has(path.toLowerCase());
    if (!isNew || !bytes || bytes > MAX_FILE_BACK_BYTES) return false;
    seen.add(path.toLowerCase());
    return true;
  });
  return fitting.slice(0, MAX_FILES_BACK).map(({ path }) => path);
}

/** Those that were made, and that Telegram would not take. */
export function tooLargeToSend(produced: readonly ProducedFile[]): string[] {
  return produced.filter(({ bytes }) => (bytes ?? 0) > MAX_FILE_BACK_BYTES).map(({ path }) => path);
}

export function sendsAsPhoto(path: string): boolean {
  return /\.(?:jpe?g|png|webp)$/i.test(path);
}
