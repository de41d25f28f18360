// Whether a request asks to bring over what other assistants know about the user, and which of them.
import type { ChatSite } from '../../../../shared/browser/chat.ts';
import { either, wholeWords } from '../../../../shared/text/phrases.ts';
import { ALL_SOURCES } from './sources.ts';

const ASKS_ABOUT = /^(?:is|was|are|were|did|does|do|have|has|why|how|what|when|where|who)\b[^.!]*\?$/i;
const SAVES_A_FACT =
  /\bremember\s+that\b|\b(?:add|save|put|note|write)\b[^.!?]{0,24}\b(?:to|in|into)\s+(?:my|your|the)\s+memory\s+that\b/i;
const MEMORY_WORDS = wholeWords(
  'memory|memories|(?:knows?|learned|remembers?) about me|everything (?:it|they|he|she) knows?',
);
const MOVE_WORDS = wholeWords(
  'imports?|importing|re-?import|bring|pull|copy|get|grab|fetch|move|transfer|sync|load|migrate|take|add',
  // As recognisers hear "import it" and "import".
  'bored in|in ?port|bullet',
);
const ALL_ASSISTANTS = wholeWords(
  '(?:all|every|each) (?:three|of them|my (?:ai|assistants?|chat ?bots?|chats))|every (?:ai|assistant)',
);

/** The names, as they are written and as recognisers hear them. */
const SOURCE_WORDS: Readonly<Record<ChatSite, string>> = {
  chatgpt: String.raw`chat\s*-?\s*g\s*[pb]\s*t|charbit|chargibit|open ?ai|gpt`,
  claude: 'claude|claud|clod',
  gemini: 'gemini|jemini|gemeni|jamina|jaminah|jemanai|jemmanai',
};

function isNamed(text: string, source: ChatSite): boolean {
  const name = SOURCE_WORDS[source];
  return (
    wholeWords(name).test(text) && !new RegExp(`\\bnot\\s+(?:from\\s+)?${either(name)}\\b`, 'i').test(text)
  );
}

/** Null when the request is about something else. */
export function memoryImportIntent(request: string): ChatSite[] | null {
  const text = request.trim();
  if (!text || ASKS_ABOUT.test(text) || SAVES_A_FACT.test(text)) return null;
  if (!MEMORY_WORDS.test(text) || !MOVE_WORDS.test(text)) return null;
  if (ALL_ASSISTANTS.test(text)) return [...ALL_SOURCES];
  const named = ALL_SOURCES.filter((source) => isNamed(text, source));
  return named.length > 0 ? named : null;
}
