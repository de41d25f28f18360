// Where the folders' names reach others: the recogniser of a dictation, and the opening turn of an agent's run.
import { phrases } from '../../../shared/agent/safety/phrases.ts';
import { orElse } from '../../../shared/basics/attempt.ts';
import { holdsPhrase } from '../../../shared/language/search.ts';
import { serverPrompt } from '../../core/routes/server-prompts.ts';
import { folderNames } from './store/changes.ts';

const TERM_CHARS = { least: 3, most: 40 };

const KNOWLEDGE_BLOCK = serverPrompt('agent-block-knowledge', 1);

const KNOWLEDGE_WORDS = phrases(
  [
    'clients?|customers?|projects?|folders?|documents?|docs|files?|contracts?|polic(?:y|ies)|proposals?',
    'tickets?|specs?|requirements|brief|sow|statement of work|invoices?|reports?|exports?|crm|dashboard',
    'according to|based on|what does .{1,40} say',
  ],
  ['عميل|عملاء|مشروع|مجلد|ملف|مستند|عقد|سياسة|تذكرة|تقرير'],
);

/** The folders' names that the recogniser is not told already. */
export function knowledgeTerms(own: readonly string[] = []): string[] {
  const known = new Set(own.map((term) => term.trim().toLowerCase()));
  const names = orElse(folderNames, []);
  return names.filter(
    (name) =>
      name.length >= TERM_CHARS.least &&
      name.length <= TERM_CHARS.most &&
      !known.has(name.trim().toLowerCase()),
  );
}

function mentions(request: string, name: string): boolean {
  return name.trim().length >= TERM_CHARS.least && holdsPhrase(request, name);
}

/** The rules for working from folders, for a request that names one or speaks of documents. */
export function knowledgeBlocks(request: string): string[] {
  const names = folderNames();
  const isAbout = KNOWLEDGE_WORDS.test(request) || names.some((name) => mentions(request, name));
  return names.length > 0 && isAbout ? [KNOWLEDGE_BLOCK] : [];
}
