// The system clipboard, by media type.
import { clipboard, ClipboardItem } from 'electron';
import type { Clipboard, ClipboardContent } from '../../clipboard.ts';

const TEXT_FORMATS = [
  ['text', 'text/plain'],
  ['html', 'text/html'],
  ['rtf', 'text/rtf'],
] as const;
const PNG = 'image/png';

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

export const electronClipboard: Clipboard = {
  readText: () => clipboard.readText(),
  writeText: (text) => clipboard.writeText(text),
  read,
  write,
  formats: async () => (await clipboard.read()).flatMap((item) => item.types),
};
