// What the extension knows of each assistant's chat page. Their class names change with every release, so things are
// found by role, accessible name or data attribute wherever the site has one. What is not found is not guessed.
import type { ChatSite } from '../../../src/shared/browser/chat.ts';
import { BUTTON } from '../elements/dom.ts';
import type { KnownElement } from '../elements/known-elements.ts';

const PRESSABLE = `${BUTTON}, a[href]`;

/** What the three sites have in common. */
export const CHAT = {
  login: {
    selector: PRESSABLE,
    name: /^(?:log ?in|sign ?in|sign ?up(?: for free)?|continue with (?:google|apple|microsoft|email)|تسجيل الدخول|إنشاء حساب)$/i,
  },
  send: { selector: BUTTON, name: /^(?:send(?: (?:prompt|message))?|إرسال(?: .+)?)$/i },
  stop: {
    selector: BUTTON,
    name: /^(?:stop(?: (?:streaming|generating|answering|response|answer))?|إيقاف(?: .+)?)$/i,
  },
  copy: { selector: BUTTON, name: /^(?:copy(?: (?:response|message|answer|turn))?|نسخ(?: الرد)?)$/i },
  goOn: { selector: BUTTON, name: /^(?:continue(?: generating)?|متابعة(?: الإنشاء)?)$/i },
  alert: { selector: '[role=alert]' },
  /** A tool of the message box that can be switched off. */
  tool: {
    selector: `:is(${BUTTON}):is([aria-pressed=true], [aria-label*="click to remove" i], [aria-label^="deselect" i])`,
  },
} satisfies Record<string, KnownElement>;

interface ChatSiteKnowledge {
  composer: KnownElement;
  /** Shown only to somebody who is signed in. */
  account: KnownElement;
  /** Addresses of its sign-in pages. */
  signedOut: RegExp;
  question: string;
  /** The whole turn, with its controls, and within it the words. */
  answer: string;
  body: string;
  /** An answer of this kind is no text. */
  canvas: string;
}

export const CHAT_SITE_PAGES: Readonly<Record<ChatSite, ChatSiteKnowledge>> = {
  chatgpt: {
    composer: { selector: '#prompt-textarea' },
    account: { selector: '[data-testid=accounts-profile-button], [data-testid=profile-button]' },
    signedOut: /^https:\/\/auth\.openai\.com\/|\/auth\/(?:log-?in|signin)/,
    question: '[data-message-author-role=user]',
    answer: 'article:has([data-message-author-role=assistant])',
    body: '[data-message-author-role=assistant]',
    canvas: '[id^=textdoc-message]',
  },
  claude: {
    composer: { selector: '[role=textbox][contenteditable=true], .ProseMirror[contenteditable=true]' },
    account: { selector: '[data-testid=user-menu-button]' },
    signedOut: /\/(?:login|signup)(?:[/?#]|$)/,
    question: '[data-testid=user-message]',
    answer: ':has(> [data-is-streaming])',
    body: '[data-is-streaming]',
    canvas: '[data-testid=artifact-block]',
  },
  gemini: {
    composer: { selector: 'rich-textarea [contenteditable=true]' },
    account: { selector: PRESSABLE, name: /^(?:google account|حساب google)/i },
    signedOut: /^https:\/\/accounts\.google\.com\//,
    question: 'user-query',
    answer: 'model-response',
    body: 'message-content',
    canvas: 'immersive-entry-chip',
  },
};
