// What people tell about themselves while they ask.
import { normalizeForMatch } from '../../../shared/language/arabic.ts';
import { cutText } from '../../../shared/text/cut.ts';
import { openingWords } from '../../../shared/text/phrases.ts';
import { collapseSpaces, splitWords } from '../../../shared/text/strings.ts';

const MAX_FACTS = 3;
const MAX_FACT_CHARS = 240;
const LEAST_WORDS = { told: 2, noticed: 3 };

const BETWEEN_SENTENCES = /(?<=[.!?؟])\s+|[\r\n]+/;
const QUESTION_END = /[?؟]\s*$/;
const QUESTION = openingWords(
  'what|who|when|where|why|how|which|did|do|does|is|are|can|could|should|would|will|find|list|tell me|show me',
);

const TOLD =
  /^(?:please\s+)?(?:remember|keep in mind|don['’]t forget|do not forget|note)\s+(?:that\s+)?(.{6,})$/is;
const TOLD_AR = /^(?:من فضلك |لو سمحت )?(?:افتكر|تذكر|خلي في بالك|خليك فاكر|سجل)(?: ان)? .{6,}$/;
const POLITE_AR = new Set(['من فضلك', 'لو سمحت']);
const THAT_AR = 'ان';

const ABOUT_SELF = openingWords(
  "i['’]?m (?:a|an|the|based in|from|working at|working on|working for|currently)",
  'i am (?:a|an|the|based in|from|working at|working on|working for|currently)',
  "i work (?:at|for|on|as|in)|i live in|i moved to|(?:i['’]ve|i have) (?:moved|started|joined)",
  'my (?:name|job|role|title|company|team|manager|boss|email|timezone|time zone|birthday|partner|wife|husband) (?:is|are)',
  "i prefer|(?:i don['’]t|i do not) (?:like|want|use)|we use",
  'our (?:company|team|product|business) (?:is|uses|sells)',
);
const ABOUT_SELF_AR =
  /^(?:انا )?(?:شغال في|بشتغل في|بشتغل ك|ساكن في|عايش في|نقلت ل|اسمي|شغلي|مديري|مديرتي|بفضل|مش بحب|شركتي|احنا بنستخدم)/;

function isQuestion(text: string): boolean {
  return QUESTION_END.test(text) || QUESTION.test(text);
}

function clean(text: string): string {
  const line = collapseSpaces(text)
    .replace(/^[,:;–—\s-]+/, '')
    .replace(/[,;–—\s-]+$/, '');
  return cutText(line, MAX_FACT_CHARS);
}

/** The sentence as written, less its opening: the polite words, the verb, and "that". */
function toldInArabic(sentence: string): string | null {
  if (!TOLD_AR.test(normalizeForMatch(sentence))) return null;
  const words = splitWords(sentence);
  const folded = words.map(normalizeForMatch);
  let at = POLITE_AR.has(folded.slice(0, 2).join(' ')) ? 2 : 0;
  const verb = folded[at];
  at += verb === 'خلي' ? 3 : verb === 'خليك' ? 2 : 1;
  if (folded[at] === THAT_AR) at++;
  return words.slice(at).join(' ');
}

export interface ToldFacts {
  /** What the user asked to be remembered. */
  told: string[];
  /** What the user only said in passing. */
  noticed: string[];
}

export function factsFromQuestion(text: string): ToldFacts {
  const facts: ToldFacts = { told: [], noticed: [] };
  const sentences = text.split(BETWEEN_SENTENCES).map((sentence) => sentence.trim());
  for (const sentence of sentences.filter(Boolean)) {
    if (facts.told.length + facts.noticed.length === MAX_FACTS) break;
    const statement = sentence.replace(/[.!]+$/, '').trim();
    const told = TOLD.exec(statement)?.[1] ?? toldInArabic(statement);
    const isNoticed =
      told === null &&
      !isQuestion(sentence) &&
      (ABOUT_SELF.test(statement) || ABOUT_SELF_AR.test(normalizeForMatch(statement)));
    const kind = told === null ? 'noticed' : 'told';
    const fact = clean(told ?? (isNoticed ? statement : ''));
    if (fact && !isQuestion(told ?? '') && splitWords(fact).length >= LEAST_WORDS[kind])
      facts[kind].push(fact);
  }
  return facts;
}
