// Stand-ins for the chats of ChatGPT, Claude and Gemini, on this computer.
import type { ChatSite } from '../../../src/shared/browser/chat.ts';
import { pageScript } from './page-script.ts';
import { serveSite } from './site.ts';

export interface ChatPlay {
  /** HTML, one for each question. Without any, nobody is signed in. */
  answers: string[];
  /** What the copy button of the first answer copies. The others copy the bare words. */
  copied?: string;
  /** After the first answer the site offers to go on. */
  cutOff?: boolean;
}

/** `env` points the program at them. */
export async function serveAssistants(plays: Record<ChatSite, ChatPlay>) {
  const chat = (site: ChatSite) =>
    `<title>${site}</title><script>play = ${JSON.stringify({ site, ...plays[site] })}</script><body><script src="/chat.js"></script>`;
  const site = await serveSite({
    '/': chat('chatgpt'),
    '/new': chat('claude'),
    '/app': chat('gemini'),
    '/mine': '<title>My own page</title>',
    '/chat.js': await pageScript('chat-page'),
  });
  // Only a page on this computer itself has a clipboard without encryption.
  const address = site.url('', '127.0.0.1');
  const env = {
    DORVANE_ADDRESS_CHATGPT_SITE: address,
    DORVANE_ADDRESS_CLAUDE_SITE: address,
    DORVANE_ADDRESS_GEMINI_SITE: address,
  };
  return { ...site, env };
}
