// What the server is told of the user so that their bot can answer while this computer is off, and how its answers read
// once they are back here. Nothing here reads a store or sends anything.
import type { AskChat, AskTurn } from '../../../../shared/ask/records.ts';
import { asNumber } from '../../../../shared/basics/records.ts';
import { DAY_MS } from '../../../../shared/basics/time.ts';
import { firstName } from '../../../../shared/language/person-name.ts';
import type { MemoryItem } from '../../../../shared/memory/items.ts';
import type { Note } from '../../../../shared/notes/note.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';

const AWAY_ITEMS = 500;
const AWAY_NOTES = 250;
const AWAY_CHATS = 100;
const AWAY_CHAT_DAYS = 120;

export type AwayLanguage = 'ar' | 'en';

export interface AwayBrief {
  items: { text: string; group: string }[];
  notes: { text: string; at: number }[];
  /** The last exchange of each. */
  chats: { title: string; q: string; a: string; at: number }[];
  name: string;
  lang: AwayLanguage;
  /** Minutes east of UTC. */
  tz: number;
}

export interface AwayFacts {
  items: readonly MemoryItem[];
  notes: readonly Note[];
  chats: readonly AskChat[];
  name: string;
  lang: AwayLanguage;
  tz: number;
  now: number;
}

const brief = (text: string, length: number) => cutText(collapseSpaces(text), length);

/** Confirmed, and never anything sensitive. */
function mayLeave({ status, sensitiveCategory, text }: MemoryItem): boolean {
  return status === 'confirmed' && !sensitiveCategory && text !== '';
}

function lastExchange({ title, turns }: AskChat) {
  const last = (role: AskTurn['role']) => turns.findLast((turn) => turn.role === role && turn.text !== '');
  const [question, answer] = [last('user'), last('assistant')];
  const at = asNumber(Date.parse(answer?.at ?? question?.at ?? ''));
  if (!question && !answer) return null;
  return {
    title: brief(title, 110),
    q: brief(question?.text ?? '', 380),
    a: brief(answer?.text ?? '', 850),
    at,
  };
}

export function awayBrief({ items, notes, chats, name, lang, tz, now }: AwayFacts): AwayBrief {
  const oldest = now - AWAY_CHAT_DAYS * DAY_MS;
  return {
    items: items
      .filter(mayLeave)
      .toSorted((first, second) => (first.updatedAt < second.updatedAt ? 1 : -1))
      .slice(0, AWAY_ITEMS)
      .map(({ text, group }) => ({ text: brief(text, 380), group: brief(group, 40) })),
    notes: notes
      .map(({ text, updatedAt, createdAt }) => ({ text: brief(text, 1100), at: updatedAt || createdAt }))
      .sort((first, second) => second.at - first.at)
      .slice(0, AWAY_NOTES)
      .filter(({ text }) => text),
    chats: chats
      .flatMap((chat) => lastExchange(chat) ?? [])
      .filter(({ at }) => at >= oldest)
      .sort((first, second) => second.at - first.at)
      .slice(0, AWAY_CHATS),
    name: firstName(brief(name, 40)),
    lang,
    tz: Math.round(tz),
  };
}

/** A question that the bot answered, or took, while this computer was off. */
export interface AwayEntry {
  at: string;
  question: string;
  reply: string;
  kind: string;
  /** When a reminder fires, or a kept job runs. */
  runAt: string;
}

function tagOf({ kind, runAt }: AwayEntry, arabic: boolean): string {
  const when = Date.parse(runAt);
  const time =
    Number.isNaN(when) || !runAt
      ? ''
      : new Date(when).toLocaleString(arabic ? 'ar-EG' : 'en-GB', {
          dateStyle: 'medium',
          timeStyle: 'short',
        });
  if (kind === 'reminder' && time)
    return arabic ? `(تذكير على Telegram في ${time})` : `(A Telegram reminder for ${time})`;
  if (kind === 'device' || kind === 'both') {
    if (time)
      return arabic
        ? `(محفوظة لهذا الجهاز، لتعمل في ${time})`
        : `(Kept for this computer, to run at ${time})`;
    return arabic
      ? '(محفوظة لهذا الجهاز، وتعمل عند عودته)'
      : '(Kept for this computer, to run when it was back on)';
  }
  return arabic
    ? '(أُجيب في Telegram أثناء إغلاق الجهاز)'
    : '(Answered in Telegram while this computer was off)';
}

export function awayLogText(entry: AwayEntry, lang: AwayLanguage): string {
  return `${entry.reply}\n\n_${tagOf(entry, lang === 'ar')}_`;
}
