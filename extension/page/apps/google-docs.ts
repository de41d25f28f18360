// A document in Google Docs. It draws its text itself, and takes what is written through a hidden field.
import { toText } from '../../../src/shared/basics/records.ts';
import { selectAll } from '../elements/dom.ts';
import { textOf } from '../elements/drawn-text.ts';
import { strike } from '../acting/typing.ts';
import type { AppPage } from './app-page.ts';

const TEXT_TARGET = '.docs-texteventtarget-iframe';
const STYLE_MENU = '#headingStyleSelect';
const WORD_COUNT = '.kix-documentmetrics-widget-number';

function textTarget(): HTMLElement {
  const frame = selectAll(TEXT_TARGET)[0];
  const page = frame instanceof HTMLIFrameElement ? frame.contentDocument : null;
  const target = page?.querySelector<HTMLElement>('[contenteditable=true]');
  if (!target) throw new Error('no document that can be written in is open in this tab');
  return target;
}

function paste(text: string): void {
  const clipboardData = new DataTransfer();
  clipboardData.setData('text/plain', text);
  textTarget().dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }));
}

export const GOOGLE_DOCS_PAGE: AppPage = {
  integration: 'writer',
  hosts: ['docs.google.com'],
  state() {
    const shown = (selector: string) => textOf(selectAll(selector)[0]) || undefined;
    return {
      docId: /\/document\/d\/([^/]+)/.exec(location.pathname)?.[1] ?? '',
      wordCount: shown(WORD_COUNT),
      blockStyle: shown(STYLE_MENU)?.toLowerCase().replace(/\s/g, ''),
    };
  },
  operations: {
    newDocument({ title }) {
      const address = new URL('/document/create', location.href);
      if (title) address.searchParams.set('title', toText(title));
      location.assign(address);
    },
    insertText: ({ text }) => paste(String(text)),
    applyHeading: ({ level }) => void strike(textTarget(), `ctrl+alt+${Number(level)}`),
    save() {
      throw new Error('Google Docs saves by itself while one writes, and cannot be asked to');
    },
    exportPdf() {
      throw new Error('a web page cannot write a file to a place on this computer — use File, Download');
    },
  },
};
