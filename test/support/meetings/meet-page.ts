// A stand-in for the Google Meet page, at its real address in the person's browser.
import type { Page } from '@playwright/test';
import type { UserBrowser } from '../browser/user-browser.ts';

const MEET_URL = 'https://meet.google.com/abc-defg-hij';

/** Only what a screen reader would find is as on the real page. */
const PAGE = `<!doctype html><title>Meet - Weekly</title><main id="stage"></main><script>
  const stage = document.querySelector('#stage');
  const person = (name) => \`<div data-participant-id="\${name}"><span>\${name}</span>
    <button aria-label="More options for \${name}">more_vert</button></div>\`;
  let others = ['Ana Ruiz', 'Ben Ito'];
  function setOthers(names) {
    others = names;
    stage.querySelector('#others').innerHTML = names.map(person).join('');
    const self = stage.querySelector('[aria-label="Sam (You)"]');
    const items = names.map((name) => \`<div role="listitem" aria-label="\${name}"></div>\`);
    self.parentElement.innerHTML = items.join('') + self.outerHTML;
    stage.querySelector('[aria-label=People]').textContent = names.length + 1;
  }
  function say(name, text, ms) {
    const words = text.split(' ');
    const began = Date.now();
    return new Promise((resolve) => {
      const growing = setInterval(() => {
        const said = Math.ceil(Math.min(1, (Date.now() - began) / ms) * words.length);
        caption(name, words.slice(0, said).join(' '));
        if (said < words.length) return;
        clearInterval(growing);
        resolve();
      }, 300);
    });
  }
  function show(screen) {
    const screens = {
      lobby: '<h1>Ready to join?</h1><button>Join now</button>',
      left: '<h1>You left the meeting</h1><button>Rejoin</button>',
      call: \`<div data-meeting-title="Weekly plan"></div>
        <div data-participant-id="me"><div data-self-name="Sam">You</div></div>
        <div id="others">\${others.map(person).join('')}</div>
        <div role="list" aria-label="Participants">
          \${others.map((name) => \`<div role="listitem" aria-label="\${name}"></div>\`).join('')}<div role="listitem" aria-label="Sam (You)"></div>
        </div>
        <div role="region" aria-label="Captions"></div>
        <button aria-label="People">\${others.length + 1}</button><button aria-label="Chat with everyone">chat</button>
        <button aria-label="Leave call">call_end</button>
        <aside hidden><ul id="chat"></ul><textarea aria-label="Send a message"></textarea>
          <button aria-label="Send a message" disabled>send</button></aside>\`,
    };
    stage.innerHTML = screens[screen];
    if (screen !== 'call') return;
    const [panel, field] = [stage.querySelector('aside'), stage.querySelector('textarea')];
    const send = panel.querySelector('button');
    stage.querySelector('[aria-label^=Chat]').onclick = () => setTimeout(() => (panel.hidden = !panel.hidden), 50);
    field.oninput = () => setTimeout(() => (send.disabled = !field.value), 50);
    send.onclick = () => {
      document.querySelector('#chat').append(Object.assign(document.createElement('li'), { textContent: field.value }));
      field.value = '';
    };
  }
  function caption(name, text) {
    const region = stage.querySelector('[role=region]');
    let block = region.lastElementChild;
    if (block?.dataset.name !== name) {
      region.insertAdjacentHTML('beforeend', '<div><div><img alt=""><div><span></span></div></div><div></div></div>');
      block = region.lastElementChild;
      block.dataset.name = name;
      block.querySelector('span').textContent = name;
    }
    block.lastElementChild.textContent = text;
    if (region.children.length > 2) region.firstElementChild.remove();
  }
  show(new URLSearchParams(location.search).get('at') ?? 'lobby');
</script>`;

export class MeetPage {
  readonly page: Page;

  private constructor(page: Page) {
    this.page = page;
  }

  static async open(browser: UserBrowser, at = 'lobby'): Promise<MeetPage> {
    await browser.context.route('https://meet.google.com/**', (route) =>
      route.fulfill({ contentType: 'text/html; charset=utf-8', body: PAGE }),
    );
    return new MeetPage(await browser.open(`${MEET_URL}?at=${at}`));
  }

  show(screen: 'lobby' | 'call' | 'left'): Promise<void> {
    return this.page.evaluate(`show('${screen}')`);
  }

  /** A line grows while its speaker goes on. Only the last two stay on the page. */
  caption(name: string, text: string): Promise<void> {
    return this.page.evaluate(`caption(${JSON.stringify(name)}, ${JSON.stringify(text)})`);
  }

  /** As the captions of somebody who talks for so long. */
  say(name: string, text: string, ms: number): Promise<void> {
    return this.page.evaluate(`say(${JSON.stringify(name)}, ${JSON.stringify(text)}, ${ms})`);
  }

  /** Who is in the call with the user from now on. */
  setOthers(...names: string[]): Promise<void> {
    return this.page.evaluate(`setOthers(${JSON.stringify(names)})`);
  }

  chat(): Promise<string[]> {
    return this.page.locator('#chat li').allTextContents();
  }
}
