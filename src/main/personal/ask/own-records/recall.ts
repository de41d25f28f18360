// What the memory holds for a question to Ask.
import { memoryDir } from '../../../agent/memory/folder.ts';
import { confirmedItems } from '../../../agent/memory/items/store.ts';
import { loadIndex } from '../../../agent/memory/sections/files.ts';
import type { MemoryIndexEntry } from '../../../agent/memory/sections/index-entries.ts';
import {
  CHARS_PER_TOKEN,
  readSection,
  recallSections,
  sectionForPrompt,
} from '../../../agent/memory/sections/recall.ts';
import type { MemoryPassage } from '../material/ask-sources.ts';
import { aboutTheUser, memoryKey, memoryTopUp } from '../material/memory.ts';
import { sharedPassages } from '../slots.ts';

/** What a question about the user gets, and what any other. */
const ABOUT_USER = { maxSections: 14, budgetTokens: 3200 };
const USUAL = { maxSections: 8, budgetTokens: 1600 };
/** A question that finds fewer sections gets some that say most about the user. */
const FEWEST = 3;
const TOPPED_UP_TO = 4;
const CANDIDATES = 40;

function passageOf(entry: MemoryIndexEntry, text: string, truncated = false): MemoryPassage {
  const shown = sectionForPrompt({ entry, text, truncated, score: 0 });
  return { id: entry.section, title: entry.title, text: shown };
}

function ownPassages(question: string): MemoryPassage[] {
  const isAboutUser = aboutTheUser(question);
  const limits = isAboutUser ? ABOUT_USER : USUAL;
  const dir = memoryDir();
  const index = loadIndex(dir);
  const { sections } = recallSections(dir, question, { index, ...limits });
  const passages = sections.map(({ entry, text, truncated }) => passageOf(entry, text, truncated));
  if (!isAboutUser && passages.length >= FEWEST) return passages;

  const wanted = isAboutUser ? limits.maxSections : TOPPED_UP_TO;
  const shown = new Set(passages.map(({ id }) => id));
  let left = limits.budgetTokens * CHARS_PER_TOKEN - sections.reduce((sum, { text }) => sum + text.length, 0);
  for (const entry of memoryTopUp(Object.values(index.entries), shown, CANDIDATES)) {
    if (passages.length >= wanted) break;
    const text = entry.length <= left ? readSection(dir, entry) : null;
    const passage = text && passageOf(entry, text);
    if (!passage || !passage.text.trim()) continue;
    passages.push(passage);
    left -= entry.length;
  }
  return passages;
}

export function askMemory(question: string): MemoryPassage[] {
  const shared = (sharedPassages.current?.(question) ?? []).map(({ id, title, source, text }) => ({
    id: `org-${id}`,
    title: `${title} (${source})`,
    text,
  }));
  return [...ownPassages(question), ...shared].filter(({ text }) => text.trim());
}

export function memoryCount(): number {
  return Object.keys(loadIndex(memoryDir()).entries).length;
}

/** Earlier versions cited facts singly, and chats still hold such citations. */
function citedFact(key: string): { title: string; text: string } | null {
  const fact = confirmedItems().find(({ id }) => memoryKey(`fact-${id}`) === key);
  return fact ? { title: fact.group, text: fact.text } : null;
}

/** The section that a citation means. */
export function citedSection(key: string): { title: string; text: string } | null {
  const dir = memoryDir();
  const entry = Object.values(loadIndex(dir).entries).find(({ section }) => memoryKey(section) === key);
  const text = entry && readSection(dir, entry);
  return entry && text ? { title: entry.title, text: passageOf(entry, text).text } : citedFact(key);
}
