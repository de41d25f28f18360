// A page cannot learn the path of a dropped, pasted or chosen file; the host can, but not at once. So such an event
// is held back until the host has answered, and then repeated.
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

  function holdBack(event: Event, files: File[], repeat: () => void): void {
    const id = ++lastId;
    event.preventDefault();
    event.stopImmediatePropagation();
    held.set(id, {
      files,
      release(paths) {
        held.delete(id);
        files.forEach((file, index) => known.set(file, paths[index] ?? ''));
        repeat();
      },
    });
    report({ kind: 'files', id, count: files.length });
  }

  function onTransfer(event: DragEvent | ClipboardEvent): void {
    const original = event instanceof ClipboardEvent ? event.clipboardData : event.dataTransfer;
    if (!event.isTrusted || !original?.files.length) return;
    const data = copyOf(original);
    const { target } = event;
    holdBack(event, [...data.files], () => {
      const isUnhandled = target?.dispatchEvent(repeatOf(event, data));
      // A repeated event has no default action, and text can come along with a picture of itself.
      if (isUnhandled && data.types.includes('text/plain'))
        document.execCommand('insertText', false, data.getData('text/plain'));
    });
  }

  function onChosen(event: Event): void {
    const { target } = event;
    if (!event.isTrusted || !(target instanceof HTMLInputElement) || !target.files?.length) return;
    holdBack(event, [...target.files], () => target.dispatchEvent(new Event('change', { bubbles: true })));
  }

  addEventListener('drop', onTransfer, { capture: true });
  addEventListener('paste', onTransfer, { capture: true });
  addEventListener('change', onChosen, { capture: true });
  return (file) => known.get(file) ?? '';
}
