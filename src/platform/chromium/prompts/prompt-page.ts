// Chromium lends no dialogs or menus, so the host draws its own as small pages. Each is a form without logic: the
// host fills it in, and waits for the button that the user presses.
import { asRecord, asString, asStrings } from '../../../shared/basics/records.ts';
import type { AppWindow } from '../../windows.ts';

export interface Answer {
  /** The value of the button that was pressed. */
  button: string;
  /** The text field's content. */
  typed: string;
  /** The values of the ticked boxes. */
  ticked: string[];
}

const STYLE = `
  * { box-sizing: border-box; }
  body { margin: 0; color: #1d2023; font: 14px/1.45 Inter, system-ui, sans-serif; user-select: none; }
  button, input { font: inherit; color: inherit; }
  :focus-visible { outline: 2px solid #0f7a55; outline-offset: -2px; }
  .dialog { display: flex; flex-direction: column; gap: 12px; height: 100vh; padding: 20px; background: #fafbf8; }
  .dialog h1 { margin: 0; font-size: 16px; overflow-wrap: anywhere; }
  .dialog input[type='text'] { padding: 7px 10px; border: 1px solid #c5c9c0; border-radius: 8px; }
  .grow { flex: 1; margin: 0; overflow: auto; white-space: pre-wrap; overflow-wrap: anywhere; }
  .buttons { display: flex; flex-wrap: wrap; justify-content: end; gap: 8px; }
  .buttons button { padding: 7px 16px; border: 1px solid #c5c9c0; border-radius: 8px; background: #fff; }
  .buttons .default { border-color: #1d2023; background: #1d2023; color: #eef0ea; }
  .list { padding: 4px; border: 1px solid #c5c9c0; border-radius: 8px; background: #fff; white-space: normal; }
  .row { display: block; width: 100%; height: 28px; padding: 0 10px; border: 0; border-radius: 5px; background: none;
    overflow: hidden; line-height: 28px; text-align: start; text-overflow: ellipsis; white-space: nowrap; }
  .row:hover:not(:disabled), .row:focus { background: #eef0ea; }
  .row:disabled { color: #7b8079; }
  .row i { display: inline-block; width: 18px; font-style: normal; }
  hr { margin: 4px 0; border: 0; border-top: 1px solid #dfe2da; }
  .problem { margin: 0; color: #b3124b; }`;

const SCRIPT = `
  let answer = () => {};
  function ask(html) {
    const form = document.forms[0];
    form.innerHTML = html;
    form.querySelector('[autofocus]')?.focus();
    return new Promise((resolve) => (answer = resolve));
  }
  addEventListener('submit', (event) => {
    event.preventDefault();
    const fields = new FormData(event.target);
    answer({ button: event.submitter?.value, typed: fields.get('typed'), ticked: fields.getAll('ticked') });
  });
  addEventListener('keydown', (event) => {
    if (event.key === 'Escape') answer(null);
    if (event.key === 'Enter' && event.target.matches('input')) {
      event.preventDefault();
      document.querySelector('.default')?.click();
    }
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    const rows = [...document.querySelectorAll('.row:enabled')];
    const at = rows.indexOf(document.activeElement);
    if (step) rows.at(at < 0 ? Math.min(step, 0) : (at + step) % rows.length)?.focus();
  });`;

export function escapeHtml(text: string): string {
  return text.replace(/[&<>"']/g, (mark) => `&#${mark.charCodeAt(0)};`);
}

/** Its owner shows it. */
export function loadPrompt(window: AppWindow, title: string): void {
  const head = `<!doctype html><title>${escapeHtml(title)}</title><style>${STYLE}</style>`;
  window.load({ html: `${head}<form></form><script>${SCRIPT}</script>` });
}

/** Shows `html` in the prompt's window. Undefined when the user presses Escape or closes the window. */
export async function ask(window: AppWindow, html: string): Promise<Answer | undefined> {
  const given = await window.evaluate(`ask(${JSON.stringify(html)})`).catch(() => undefined);
  if (!given) return undefined;
  const { button, typed, ticked } = asRecord(given);
  return { button: asString(button), typed: asString(typed), ticked: asStrings(ticked) };
}
