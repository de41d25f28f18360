// Remembering what the clipboard held while it is borrowed, and giving that back.
import type { ClipboardContent } from '../../../platform/clipboard.ts';
import { platform } from '../../../platform/current.ts';
import { logger } from '../../core/log/logger.ts';

const log = logger('insert');

const RESTORABLE_FORMATS = new Set([
  'text/plain',
  'text/html',
  'text/rtf',
  'image/png',
  'image/jpeg',
  'image/bmp',
]);

/** A browser's notes on where a copy came from. They are no part of what was copied. */
const PROVENANCE_FORMATS = new Set(['chromium/x-source-url', 'chromium/x-internal-source-rfh-token']);

export interface ClipboardSnapshot {
  empty: boolean;
  /** Nothing would be lost by writing `content` back. */
  restorable: boolean;
  content: ClipboardContent;
}

export async function snapshotClipboard(): Promise<ClipboardSnapshot> {
  const { clipboard } = platform();
  const offered = await clipboard.formats().catch((): string[] => []);
  const formats = offered.filter((format) => !PROVENANCE_FORMATS.has(format));
  if (formats.length === 0) return { empty: true, restorable: true, content: {} };
  try {
    const content = await clipboard.read();
    const lostPicture = !content.png && formats.some((format) => format.startsWith('image/'));
    const restorable = !lostPicture && formats.every((format) => RESTORABLE_FORMATS.has(format));
    return { empty: false, restorable, content };
  } catch (error) {
    log.error('could not snapshot the clipboard:', error);
    return { empty: false, restorable: false, content: {} };
  }
}

/** Whatever line breaks the system has made of those that were written. */
export function isSameText(one: string, other: string): boolean {
  return one.replaceAll('\r\n', '\n') === other.replaceAll('\r\n', '\n');
}

/**
 * Call right before the keys of a paste. A clipboard manager or another computer may have put its own text there since ours
 * was written, and that would land in the document. Ours is then written once more.
 */
export async function isReadyToPaste(text: string): Promise<boolean> {
  const { clipboard } = platform();
  const isThere = async () => isSameText(await clipboard.readText(), text);
  try {
    if (await isThere()) return true;
    log.warn('another program has replaced what is to be pasted — writing it again');
    await clipboard.writeText(text);
    return await isThere();
  } catch (error) {
    log.warn('could not look at the clipboard before the paste:', error);
    return false;
  }
}

/** Declines when the clipboard no longer holds `expectedText`: somebody has copied since, and that copy stays. */
export async function restoreClipboard(snapshot: ClipboardSnapshot, expectedText: string): Promise<boolean> {
  const { clipboard } = platform();
  const held = await clipboard.readText().catch(() => undefined);
  if (held === undefined || !isSameText(held, expectedText)) return false;
  try {
    await clipboard.write(snapshot.content);
    return true;
  } catch (error) {
    log.error('could not restore the clipboard:', error);
    return false;
  }
}
