// Message boxes and file choosers. Without a display nobody could answer, so each counts as cancelled.
import { asNumber } from '../../../shared/basics/records.ts';
import type { Size } from '../../../shared/geometry/rect.ts';
import type { Dialogs, MessageBox } from '../../dialogs.ts';
import type { AppWindow } from '../../windows.ts';
import type { ChromiumWindows } from '../windows/windows.ts';
import { chooseFiles, type FileRequest } from './file-chooser.ts';
import { ask, escapeHtml, loadPrompt } from './prompt-page.ts';

const CHOOSER_SIZE = { width: 640, height: 520 };
const BOX_SIZE = { width: 480, height: 150 };
const TALLEST_BOX = 560;

/** How much more of the text the window would show if it were taller. */
const HIDDEN_HEIGHT = `['.dialog', '.grow']
  .map((part) => document.querySelector(part))
  .reduce((hidden, { scrollHeight, clientHeight }) => hidden + scrollHeight - clientHeight, 0)`;

/** How tall a text is depends on its script and the system's fonts, so the window follows it. */
async function showWholeText(window: AppWindow): Promise<void> {
  const hidden = asNumber(await window.evaluate(HIDDEN_HEIGHT));
  const height = Math.min(TALLEST_BOX, window.bounds().height + hidden);
  if (hidden > 0) window.setBounds({ height });
}

function boxHtml({ message, detail = '', buttons, defaultId = 0 }: MessageBox): string {
  const choices = buttons.map(
    (label, index) =>
      `<button value="${index}"${index === defaultId ? ' class="default" autofocus' : ''}>${escapeHtml(label)}</button>`,
  );
  return `<div class="dialog" role="alertdialog" dir="auto">
    <h1>${escapeHtml(message)}</h1><p class="grow">${escapeHtml(detail)}</p><div class="buttons">${choices.join('')}</div>
  </div>`;
}

export function createDialogs(windows: ChromiumWindows, home: string): Dialogs {
  async function inDialog<T>(
    title: string,
    bounds: Size,
    isAskedFor: boolean,
    converse: (window: AppWindow) => Promise<T>,
  ): Promise<T | undefined> {
    if (!windows.hasDisplay) {
      console.warn(`[chromium] there is no display to show the dialog "${title}" on`);
      return undefined;
    }
    const window = windows.createUnlisted({ name: 'dialog', kind: 'framed', bounds, bridge: false });
    loadPrompt(window, title);
    // A message can come while the person writes in another program.
    if (isAskedFor || windows.all().some((other) => other.isFocused())) window.bringForward();
    else window.show();
    return converse(window).finally(() => window.close());
  }

  async function choose(request: FileRequest): Promise<string[]> {
    const title = request.title ?? (request.pick === 'save' ? 'Save' : 'Open');
    return (await inDialog(title, CHOOSER_SIZE, true, (window) => chooseFiles(window, request, home))) ?? [];
  }

  return {
    isSupported: () => windows.hasDisplay,
    async message(box) {
      const answer = await inDialog(box.title, BOX_SIZE, false, (window) => {
        box.signal?.addEventListener('abort', () => window.close());
        const asked = ask(window, boxHtml(box));
        showWholeText(window).catch(() => {}); // closed before it could be measured
        return asked;
      });
      const cancelId =
        box.cancelId ??
        Math.max(
          0,
          box.buttons.findIndex((label) => /^(cancel|no)$/i.test(label)),
        );
      return answer ? Number(answer.button) : cancelId;
    },
    open: choose,
    save: async (choice) => (await choose({ ...choice, pick: 'save' }))[0] ?? null,
  };
}
