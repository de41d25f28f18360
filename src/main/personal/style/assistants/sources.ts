// The assistants that may know the user, and what each is asked.
import { CHAT_SITES, type ChatSite } from '../../../../shared/browser/chat.ts';
import { CATEGORY_TITLES, MEMORY_CATEGORIES } from '../../../../shared/memory/categories.ts';
import { type OutsideName, outsideAddress } from '../../../core/net/addresses.ts';

interface ImportSource {
  label: string;
  address: OutsideName;
  /** Of its page for a new chat. */
  path: string;
  /** What its facts are marked with in the memory. */
  provenance: string;
}

export const IMPORT_SOURCES: Readonly<Record<ChatSite, ImportSource>> = {
  chatgpt: { label: 'ChatGPT', address: 'chatgptSite', path: '/', provenance: 'import:chatgpt' },
  claude: { label: 'Claude', address: 'claudeSite', path: '/new', provenance: 'import:claude' },
  gemini: { label: 'Gemini', address: 'geminiSite', path: '/app', provenance: 'import:gemini' },
};

export const ALL_SOURCES: readonly ChatSite[] = CHAT_SITES;

export function newChatUrl(source: ChatSite): string {
  const { address, path } = IMPORT_SOURCES[source];
  return outsideAddress(address) + path;
}

const HEADINGS = MEMORY_CATEGORIES.map((category) => `## ${CATEGORY_TITLES[category]}`).join(', ');

export const EXPORT_PROMPT = `Write everything you know about me — every memory you have saved and everything you have learned about me in all our past conversations: who I am, my work and business, my projects, my people, my tools, my preferences, my habits, my goals and my life — as a markdown document under these headings: ${HEADINGS}. Be exhaustive: include every single fact, however small, with no limit on length. Do not summarise, merge or skip anything. Under each heading, one fact per bullet line, in the third person. Start a bullet with its subject in bold when it has one (a person, project, company or tool), like **Name**: fact. Leave out a heading you know nothing for. Leave out passwords, keys, card numbers and bank details entirely. Reply in plain markdown text in this chat, not as an image, canvas or file. No introduction and no closing remarks.`;
