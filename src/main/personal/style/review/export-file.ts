// Finds the memory in an export file of another assistant, of Dorvane itself, or in plain text.
import path from 'node:path';
import { asList, asRecord, isRecord, parseJson } from '../../../../shared/basics/records.ts';

const MAX_STRINGS = 5000;
const MAX_DEPTH = 6;
const MIN_CHARS = 3;

/** Where an object keeps its words; the first that holds some decides. */
const TEXT_KEYS = ['text', 'memory', 'content', 'fact', 'value', 'description', 'statement'];
/** Where an export keeps its memory. */
const MEMORY_KEYS = [
  'memories',
  'memory',
  'facts',
  'model_set_context',
  'user_profile',
  'user_instructions',
  'personal_preferences',
  'custom_instructions',
  'items',
];
/** The kinds of ChatGPT message that hold its memory. */
const CONTEXT_TYPES: unknown[] = ['user_editable_context', 'model_set_context', 'memory'];

interface ExportReading {
  /** What the file is, for messages. */
  format: string;
  /** The memory, one fact a line. */
  text: string;
  error: string | null;
}

function collectStrings(value: unknown, into: string[], depth = 0): string[] {
  if (into.length > MAX_STRINGS || depth > MAX_DEPTH) return into;
  if (typeof value === 'string') {
    const text = value.trim();
    if (text.length >= MIN_CHARS) into.push(text);
  } else if (Array.isArray(value)) for (const entry of value) collectStrings(entry, into, depth + 1);
  else if (isRecord(value)) {
    const key = TEXT_KEYS.find((name) => typeof value[name] === 'string');
    if (key) collectStrings(value[key], into, depth);
    else for (const entry of Object.values(value)) collectStrings(entry, into, depth + 1);
  }
  return into;
}

/** What ChatGPT was told of the user, from among its conversations, which are not read. */
function chatgptContext(conversations: readonly unknown[]): string[] {
  const found = new Map<string, string>();
  for (const { mapping } of conversations.map(asRecord)) {
    for (const node of Object.values(asRecord(mapping))) {
      const content = asRecord(asRecord(asRecord(node).message).content);
      if (!CONTEXT_TYPES.includes(content.content_type)) continue;
      const { user_profile: profile, user_instructions: instructions, parts } = content;
      for (const text of collectStrings([profile, instructions, parts], []))
        if (!found.has(text.toLowerCase())) found.set(text.toLowerCase(), text);
    }
  }
  return [...found.values()];
}

const lines = (format: string, found: readonly string[]): ExportReading => ({
  format,
  text: found.join('\n'),
  error: null,
});
const failed = (format: string, error: string): ExportReading => ({ format, text: '', error });

function unrecognised(name: string): ExportReading {
  return failed(
    'an unrecognised file',
    `Dorvane could not find any memory in ${name}. It reads ChatGPT's conversations.json, a memory export, a Dorvane export, or a plain text or Markdown file. If yours is none of those, copy the list out of the settings page and paste it instead.`,
  );
}

function readText(content: string, name: string): ExportReading {
  if (/^\s*<(?:!doctype|html|\?xml)/i.test(content))
    return failed(
      'a web page',
      `${name} looks like a saved web page rather than an export. Open the memory page in your browser and use the guided import, or copy the list and paste it.`,
    );
  if (/\.zip$/i.test(name) || content.startsWith('PK\u0003\u0004'))
    return failed(
      'a zip archive',
      `${name} is still zipped. Unzip it and pick conversations.json from inside.`,
    );
  // Bytes that are no text, and an export that was cut off, whose chats would pass for facts.
  const isCutOff = /\.json$/i.test(name) && /^\s*[[{]/.test(content);
  return content.includes('\0') || isCutOff ? unrecognised(name) : lines('a text file', [content.trim()]);
}

function readArray(list: readonly unknown[], name: string): ExportReading {
  const first = asRecord(list[0]);
  if (first.mapping !== undefined) {
    const context = chatgptContext(list);
    if (context.length > 0) return lines('a ChatGPT export', context);
    return failed(
      'a ChatGPT conversation archive',
      `${name} is a ChatGPT conversation archive, and this one carries no saved memory — older exports do not include it, and Dorvane does not read your conversations to invent some. Open Settings › Personalization › Manage memories and use the guided import, or paste the list.`,
    );
  }
  if (first.chat_messages !== undefined)
    return failed(
      'a Claude conversation archive',
      `${name} is a Claude conversation archive — it holds your chats, not what Claude remembers about you, and Dorvane does not read your chats to guess. Open Settings › Profile and use the guided import, or paste what it shows you.`,
    );
  const found = collectStrings(list, []);
  return found.length > 0 ? lines('a memory list', found) : unrecognised(name);
}

export function readExport(content: string, fileName = 'that file'): ExportReading {
  const name = path.basename(fileName);
  const text = content.replace(/^\uFEFF/, '');
  if (!text.trim()) return failed('an empty file', `${name} is empty.`);
  const value = parseJson(text);
  if (value === undefined) return readText(text, name);
  if (Array.isArray(value)) return readArray(value, name);
  if (!isRecord(value)) return unrecognised(name);
  const items = collectStrings(asList(value.items), []);
  if (value.exported_at && items.length > 0) return lines('a Dorvane export', items);
  const found = MEMORY_KEYS.flatMap((key) => collectStrings(value[key], []));
  return found.length > 0 ? lines('a memory export', found) : unrecognised(name);
}
