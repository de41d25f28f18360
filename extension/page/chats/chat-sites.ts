// What is particular to a chat site. Everything else goes by roles and by where things stand, and so does a site whose
// selector finds nothing any more.
import { liesAt } from '../../../src/shared/browser/lies-at.ts';

export interface ChatSite {
  hosts: readonly string[];
  /** The list of chats. */
  list: string;
  /** What scrolls past above the message box. */
  conversation: string;
  /** Marks the user's own messages. */
  own?: string;
}

const META_CONVERSATION = '[aria-label^="Messages in conversation"]';

const CHAT_SITES: readonly ChatSite[] = [
  {
    hosts: ['web.whatsapp.com'],
    list: '#pane-side',
    conversation: '#main [role=application]',
    own: '.message-out',
  },
  {
    hosts: ['messenger.com', 'facebook.com'],
    list: '[role=grid][aria-label="Chats"]',
    conversation: META_CONVERSATION,
  },
  { hosts: ['instagram.com'], list: '[aria-label="Thread list"]', conversation: META_CONVERSATION },
];

export function chatSite(): ChatSite | undefined {
  return CHAT_SITES.find(({ hosts }) => hosts.some((host) => liesAt(location.hostname, host)));
}
