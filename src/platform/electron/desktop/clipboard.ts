// The system clipboard, by media type.
import { clipboard, ClipboardItem } from 'electron';
import type { Clipboard, ClipboardContent } from '../../clipboard.ts';

const TEXT_FORMATS = [
  ['text', 'text/plain'],
  ['html', 'text/html'],
  ['rtf', 'text/rtf'],
] as const;
const PNG = 'image/png';

/** Windows adds these to every text and picture by itself, and Electron lists them under a type of its own. */
const MADE_BY_WINDOWS =
  /^electron application\/osclipboard;\s*format="?CF_(LOCALE|TEXT|OEMTEXT|UNICODETEXT|BITMAP|DIB|DIBV5|PALETTE)"?$/;

async function read(): Promise<ClipboardContent> {
  const content: ClipboardContent = {};
  for (const item of await clipboard.read()) {
    for (const [format, type] of TEXT_FORMATS) {
      if (item.types.includes(type)) content[format] = await (await item.getType(type)).text();
    }
    if (item.types.includes(PNG)) content.png = await (await item.getType(PNG)).bytes();
  }
  return content;
}

async function write(content: ClipboardContent): Promise<void> {
  const byType: Record<string, string | Blob> = {};
  for (const [format, type] of TEXT_FORMATS) {
    const text = content[format];
    if (text !== undefined) byType[type] = text;
  }
  if (content.png) byType[PNG] = new Blob([new Uint8Array(content.png)], { type: PNG });
  if (Object.keys(byType).length === 0) clipboard.clear();
  else await clipboard.write([new ClipboardItem(byType)]);
}

/** A classic text box of Windows shows no other line break than this. */
const asSystemBreaks = (text: string) =>
  process.platform === 'win32' ? text.replace(/\r?\n/g, '\r\n') : text;

export const electronClipboard: Clipboard = {
  readText: () => clipboard.readText(),
  writeText: (text) => clipboard.writeText(asSystemBreaks(text)),
  read,
  write,
  async formats() {
    const offered = (await clipboard.read()).flatMap((item) => item.types);
    return offered.filter((type) => !MADE_BY_WINDOWS.test(type));
  },
};
