// A chat with one of the user's assistants. What is not recognised is reported as absent, never as sent or finished.
import type { ChatProbe, ChatRead, ChatSite } from '../../../src/shared/browser/chat.ts';
import { fillText, pressEnter, writeInEditor } from '../acting/typing.ts';
import { isShown, squeeze } from '../elements/dom.ts';
import { textOf } from '../elements/drawn-text.ts';
import { findAll, findShown } from '../elements/known-elements.ts';
import { isDisabled, isTextField, nameOf } from '../elements/naming.ts';
import { CHAT, CHAT_SITE_PAGES } from './chat-sites.ts';
import { toMarkdown } from './to-markdown.ts';

const MIN_PICTURE_PX = 100;

const all = (selector: string) => Array.from(document.querySelectorAll<HTMLElement>(selector));

function composerOf(site: ChatSite): HTMLElement | undefined {
  return findShown(CHAT_SITE_PAGES[site].composer);
}

/** The box with the buttons around it. */
function boxAround(composer: HTMLElement): Element {
  let area: Element = composer;
  while (area.parentElement && findAll(CHAT.send, area).length === 0 && !area.matches('form, main, body'))
    area = area.parentElement;
  return area.matches('main, body') ? composer : area;
}

function toolsOn(site: ChatSite): HTMLElement[] {
  const composer = composerOf(site);
  return composer ? findAll(CHAT.tool, boxAround(composer)).filter(isShown) : [];
}

/** Of the whole answer, not of code in it. */
function copyButton(answer: Element): HTMLElement | undefined {
  return findAll(CHAT.copy, answer).findLast((button) => !button.closest('pre'));
}

export function chatProbe(site: ChatSite): ChatProbe {
  const { account, signedOut, question } = CHAT_SITE_PAGES[site];
  const composer = composerOf(site);
  const marker = findShown(account);
  return {
    url: location.href,
    composer: composer ? nameOf(composer) || composer.localName : '',
    signedInMarker: marker && (nameOf(marker) || marker.localName),
    signedOutUrl: signedOut.test(location.href) ? location.href : undefined,
    loginControls: findAll(CHAT.login).filter(isShown).map(nameOf),
    tools: chatTools(site),
    userTurns: all(question).length,
  };
}

/** Switches off what would answer with something other than text. */
export function chatClearTools(site: ChatSite): string[] {
  const tools = toolsOn(site);
  const names = tools.map(nameOf);
  for (const tool of tools) tool.click();
  return names;
}

export function chatTools(site: ChatSite): string[] {
  return toolsOn(site).map(nameOf);
}

const written = (composer: HTMLElement) =>
  squeeze(isTextField(composer) ? composer.value : composer.textContent);

/** Whatever the box held gives way, so that a second try does not ask twice. */
export function chatWrite({ site, text }: { site: ChatSite; text: string }) {
  const composer = composerOf(site);
  if (!composer) throw new Error('the page has no box to write in');
  if (isTextField(composer)) fillText(composer, text);
  else writeInEditor(composer, text, { replace: true });
  return { composer: nameOf(composer) || composer.localName };
}

/** An editor takes the text in only after a moment. */
export function chatHolds({ site, text }: { site: ChatSite; text: string }): boolean {
  const composer = composerOf(site);
  return composer !== undefined && written(composer) === squeeze(text);
}

/** Empty while the button does not take a press yet. */
export function chatPressSend(site: ChatSite): string {
  const composer = composerOf(site);
  const button = composer && findAll(CHAT.send, boxAround(composer)).find(isShown);
  if (!button || isDisabled(button)) return '';
  button.click();
  return nameOf(button);
}

/** For a page without a button that is known. */
export function chatPressEnter(site: ChatSite): void {
  const composer = composerOf(site);
  if (composer) pressEnter(composer);
}

export function chatTurns(site: ChatSite): { questions: number; answers: number; isEmpty: boolean } {
  const { question, answer } = CHAT_SITE_PAGES[site];
  const composer = composerOf(site);
  return {
    questions: all(question).length,
    answers: all(answer).length,
    isEmpty: composer !== undefined && !written(composer),
  };
}

function kindOf(body: Element, markdown: string, canvas: string): string {
  if (body.querySelector(canvas)) return 'canvas';
  if (markdown) return 'text';
  const isPicture = ({ width, height }: DOMRect) => Math.min(width, height) >= MIN_PICTURE_PX;
  const pictures = Array.from(body.querySelectorAll('img, canvas'));
  return pictures.some((picture) => isPicture(picture.getBoundingClientRect())) ? 'image' : 'empty';
}

export function chatRead(site: ChatSite): ChatRead {
  const { answer, body: bodySelector, canvas } = CHAT_SITE_PAGES[site];
  const answers = all(answer);
  const newest = answers.at(-1);
  const stop = findShown(CHAT.stop);
  const marked = newest?.matches(':has([data-is-streaming=true], [aria-busy=true])') ?? false;
  const alert = findAll(CHAT.alert)
    .filter((notice) => isShown(notice) && !newest?.contains(notice))
    .map(textOf)
    .find(Boolean);
  const goOn = findShown(CHAT.goOn);
  const common = {
    answers: answers.length,
    streaming: stop !== undefined || marked,
    streamingVia: stop ? nameOf(stop) : marked ? 'a mark on the answer' : undefined,
    alert,
  };
  if (!newest) return { ...common, markdown: '', kind: 'empty' };

  // A turn can hold several messages, such as a look-up and then the answer.
  const bodies = Array.from(newest.querySelectorAll(bodySelector));
  const parts = bodies.length > 0 ? bodies : [newest];
  const markdown = parts.map(toMarkdown).filter(Boolean).join('\n\n');
  const copy = copyButton(newest);
  return {
    ...common,
    markdown,
    kind: kindOf(newest, markdown, canvas),
    finished: copy !== undefined,
    finishedVia: copy && nameOf(copy),
    ...(goOn && { cutOff: true, cutOffVia: nameOf(goOn) }),
    answerVia: answer,
    bodyVia: bodies.length > 0 ? bodySelector : 'the whole turn',
  };
}

/** Brings the end of the newest answer into view, which makes a page draw what it had put off. */
export function chatShowEnd(site: ChatSite): number {
  const newest = all(CHAT_SITE_PAGES[site].answer).at(-1);
  newest?.scrollIntoView({ block: 'end' });
  return newest?.textContent?.length ?? 0;
}

export function chatStop(): boolean {
  const stop = findShown(CHAT.stop);
  stop?.click();
  return stop !== undefined;
}

/** Presses the copy button of the newest answer, and gives its name; the empty text when there is none. */
export function chatPressCopy(site: ChatSite): string {
  const newest = all(CHAT_SITE_PAGES[site].answer).at(-1);
  const copy = newest && copyButton(newest);
  copy?.click();
  return copy ? nameOf(copy) : '';
}
