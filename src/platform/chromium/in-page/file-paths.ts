// A page cannot learn the path of a dropped or pasted file; the host can, but not at once. So such an event is held
// back until the host has answered, and then repeated.
import { HELD_FILES, type HeldFiles, type Reporter } from '../pages/page-protocol.ts';

function repeatOf(event: DragEvent | ClipboardEvent, data: DataTransfer): Event {
  const common = { bubbles: true, cancelable: true };
  if (event instanceof ClipboardEvent)
    return new ClipboardEvent(event.type, { ...common, clipboardData: data });
  return new DragEvent(event.type, {
    ...common,
    clientX: event.clientX,
    clientY: event.clientY,
    dataTransfer: data,
  });
}

/** The original is emptied as soon as its event is over. */
function copyOf(data: DataTransfer): DataTransfer {
  const copy = new DataTransfer();
  for (const type of data.types) if (type !== 'Files') copy.setData(type, data.getData(type));
  for (const file of data.files) copy.items.add(file);
  return copy;
}

/** Returns the bridge's `pathForFile`. */
export function learnFilePaths(report: Reporter): (file: object) => string {
  const known = new WeakMap<object, string>();
  const held = new Map<number, HeldFiles>();
  let lastId = 0;
  Object.defineProperty(globalThis, HELD_FILES, { value: held });

  function holdBack(event: DragEvent | ClipboardEvent): void {
    const original = event instanceof ClipboardEvent ? event.clipboardData : event.dataTransfer;
    if (!event.isTrusted || !original?.files.length) return;
    const data = copyOf(original);
    const files = [...data.files];
    const { target } = event;
    const id = ++lastId;
    event.preventDefault();
    event.stopImmediatePropagation();
    held.set(id, {
      files,
      release(paths) {
        held.delete(id);
        files.forEach((file, index) => known.set(file, paths[index] ?? ''));
        const isUnhandled = target?.dispatchEvent(repeatOf(event, data));
        // A repeated event has no default action, and text can come along with a picture of itself.
        if (isUnhandled && data.types.includes('text/plain'))
          document.execCommand('insertText', false, data.getData('text/plain'));
      },
    });
    report({ kind: 'files', id, count: files.length });
  }

  addEventListener('drop', holdBack, { capture: true });
  addEventListener('paste', holdBack, { capture: true });
  return (file) => known.get(file) ?? '';
}
