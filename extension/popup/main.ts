// The toolbar popup, which is also the options page: how the link stands, and the two ways to pair.
import { asString } from '../../src/shared/basics/records.ts';
import type { PopupRequest } from '../worker/link-state.ts';
import { TEXTS } from './texts.ts';

const language = chrome.i18n.getUILanguage().startsWith('ar') ? 'ar' : 'en';
const texts = new Map(Object.entries(TEXTS).map(([key, text]) => [key, text[language]]));

function tell(request: PopupRequest): void {
  void chrome.runtime.sendMessage(request);
}

async function showState(): Promise<void> {
  const state = asString((await chrome.storage.session.get('state')).state, 'unpaired');
  document.body.dataset.state = state;
  document.querySelector('#state')?.replaceChildren(texts.get(state) ?? '');
}

Object.assign(document.documentElement, { lang: language, dir: language === 'ar' ? 'rtl' : 'ltr' });
for (const label of document.querySelectorAll<HTMLElement>('[data-text]')) {
  label.textContent = texts.get(label.dataset.text ?? '') ?? '';
}
document.querySelector('#connect')?.addEventListener('click', () => tell({ want: 'connect' }));
document.querySelector('#code-form')?.addEventListener('submit', (event) => {
  event.preventDefault();
  tell({ want: 'code', code: document.querySelector('input')?.value ?? '' });
});
chrome.storage.session.onChanged.addListener(() => void showState());

void showState();
tell({ want: 'reconnect' });
