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

/** Declines when the clipboard no longer holds `expectedText`: somebody has copied since, and that copy stays. */
export async function restoreClipboard(snapshot: ClipboardSnapshot, expectedText: string): Promise<boolean> {
  const { clipboard } = platform();
  if ((await clipboard.readText().catch(() => undefined)) !== expectedText) return false;
  try {
    await clipboard.write(snapshot.content);
    return true;
  } catch (error) {
    log.error('could not restore the clipboard:', error);
    return false;
  }
}
