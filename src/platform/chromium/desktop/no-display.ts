// What stands in for the screen and the clipboard when there is no display.
import type { Clipboard, ClipboardContent } from '../../clipboard.ts';
import type { Display, Screen } from '../../screen.ts';

function nominalDisplay(): Display {
  const bounds = { x: 0, y: 0, width: 1920, height: 1080 };
  return { id: 1, bounds, workArea: { ...bounds }, scaleFactor: 1 };
}

/** Gives windows somewhere to be placed. There is nothing to capture. */
export const nominalScreen: Screen = {
  displays: () => [nominalDisplay()],
  primaryDisplay: nominalDisplay,
  displayNearest: nominalDisplay,
  onDisplaysChanged: () => () => {},
  pointer: () => ({ x: 0, y: 0 }),
  toLogical: (point) => point,
  toPhysical: (point) => point,
  captureSources: async () => [],
  listsMinimised: false,
};

const MEDIA_TYPES = [
  ['text', 'text/plain'],
  ['html', 'text/html'],
  ['rtf', 'text/rtf'],
  ['png', 'image/png'],
] as const;

/** A clipboard that no other program sees. */
export function privateClipboard(): Clipboard {
  let held: ClipboardContent = {};
  return {
    readText: async () => held.text ?? '',
    writeText: async (text) => void (held = { text }),
    read: async () => ({ ...held }),
    write: async (content) => void (held = { ...content }),
    formats: async () => MEDIA_TYPES.flatMap(([format, type]) => (held[format]?.length ? [type] : [])),
  };
}
