// Keeps Chromium from acting as a browser: no new windows, no menu of its own, none of its shortcuts.
import type { ContextMenuRequest } from '../../windows.ts';
import type { Reporter } from '../pages/page-protocol.ts';

/** With Ctrl, these edit text or move the caret. Chromium's other shortcuts open tabs, print and the like. */
const EDITING_KEY = /^(Key[ACVXYZ]|Arrow\w+|Home|End|Backspace|Delete|Insert|Enter)$/;
const FUNCTION_KEY = /^F\d+$/;

function describeContext(target: EventTarget | null): ContextMenuRequest {
  const field =
    target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement ? target : undefined;
  const isEditable = target instanceof Element && target.matches(':read-write');
  const isSecret = field?.type === 'password';
  const selected = field
    ? field.value.slice(field.selectionStart ?? 0, field.selectionEnd ?? 0)
    : String(getSelection());
  const selectionText = isSecret ? '' : selected;
  const canCopy = selectionText !== '';
  return {
    isEditable,
    selectionText,
    canCopy,
    canCut: canCopy && isEditable,
    canPaste: isEditable,
    canSelectAll: field?.value !== '',
  };
}

/** Listens last, so that the page has seen the event and may have dealt with it. */
function afterPage<Name extends keyof WindowEventMap>(
  name: Name,
  listener: (event: WindowEventMap[Name]) => void,
): void {
  const last = (event: WindowEventMap[Name]) => !event.defaultPrevented && listener(event);
  const moveToEnd = () => {
    removeEventListener(name, last);
    addEventListener(name, last);
  };
  addEventListener(name, moveToEnd, { capture: true });
}

export function behaveAsWindow(report: Reporter): void {
  window.open = (url = '') => {
    report({ kind: 'window-request', url: URL.parse(url, location.href)?.href ?? '' });
    return null;
  };
  for (const name of ['click', 'auxclick'] as const) {
    afterPage(name, (event) => {
      const link = event.target instanceof Element ? event.target.closest('a[href]') : null;
      const asksForWindow = event.ctrlKey || event.shiftKey || event.button === 1;
      if (!(link instanceof HTMLAnchorElement) || event.button > 1) return;
      if (link.target !== '_blank' && !asksForWindow) return;
      event.preventDefault();
      if (link.origin !== location.origin) report({ kind: 'window-request', url: link.href });
    });
  }
  afterPage('contextmenu', (event) => {
    event.preventDefault();
    report({ kind: 'context-menu', request: describeContext(event.target) });
  });
  afterPage('keydown', (event) => {
    const isShortcut = event.ctrlKey && !event.altKey && !EDITING_KEY.test(event.code);
    if (isShortcut || FUNCTION_KEY.test(event.code)) event.preventDefault();
  });
  // A file that the page does not want would be opened in a tab.
  afterPage('dragover', (event) => {
    if (!event.dataTransfer?.types.includes('Files')) return;
    event.preventDefault();
    event.dataTransfer.dropEffect = 'none';
  });
  addEventListener('pointerdown', () => report({ kind: 'pressed' }), { capture: true });
}
