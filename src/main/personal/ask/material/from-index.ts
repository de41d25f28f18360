// The page of material that the personal index gives, with quotes out of the files that it names.
import type { AskCitation, CitationKind } from '../../../../shared/ask/records.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { sum } from '../../../../shared/basics/numbers.ts';
import { MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import { cutText, firstLine, shortenLine } from '../../../../shared/text/cut.ts';
import { logger } from '../../../core/log/logger.ts';
import { type GraphNode, meetingNodeId } from '../../index/graph/vocabulary.ts';
import type {
  EvidenceHop,
  EvidenceSnippet,
  RetrievalPack,
  RetrievalPlan,
  RetrievalRequest,
} from '../../index/retrieval/records.ts';
import { formatDay, joinParts } from '../../index/retrieval/describe.ts';
import type { AskMaterial, MaterialRequest } from './ask-sources.ts';
import { QUOTE_CHARS } from './memory.ts';
import { localPathOf } from './source-view.ts';

const MAX_FILES_LOOKED_AT = 4;
const MAX_FILE_QUOTES = 2;
const FILE_QUOTE_CHARS = 600;
const CHARS_PER_TOKEN = 3.8;
const MEETING_RESULTS = 16;

const PAGE_HEADING =
  "From the user's own records on this device — meetings, notes, what they dictated, what Dorvane did for them, reminders, memory and files Dorvane has read — best matches first:";

const MOMENT = /^([^\s@\]]+)@(\d{1,3}):(\d\d)$/;
const BARE_MEETING = /^mtg_[^\s@\]]+$/;

const KIND_BY_PREFIX = new Map<string, CitationKind>([
  ['note', 'note'],
  ['mem', 'memory'],
  ['dict', 'dictation'],
  ['run', 'session'],
  ['rem', 'reminder'],
  ['doc', 'document'],
  ['cmt', 'commitment'],
]);

/** Null for what no answer may cite, such as a person. */
function citationKindOf(key: string): CitationKind | null {
  if (MOMENT.test(key) || BARE_MEETING.test(key)) return 'segment';
  return KIND_BY_PREFIX.get(/^([a-z]+):/.exec(key)?.[1] ?? '') ?? null;
}

/** A whole meeting is cited by its beginning. */
function momentKey(key: string): string {
  return BARE_MEETING.test(key) ? `${key}@00:00` : key;
}

type CitedSnippet = Pick<EvidenceSnippet, 'key' | 'kind' | 'ts' | 'title' | 'text' | 'meetingId'>;

const LABELS: Record<Exclude<CitationKind, 'segment' | 'source'>, (snippet: CitedSnippet) => string> = {
  note: ({ title, text }) => cutText(title, 80) || cutText(text, 48) || 'Note',
  memory: ({ title }) => cutText(title, 80) || 'Memory',
  dictation: ({ text }) => `“${cutText(text, 44)}”`,
  session: ({ text }) => cutText(firstLine(text), 56) || 'Dorvane',
  document: ({ title, text }) => cutText(text.split(' — ', 1)[0]?.trim() || title, 64) || 'Document',
  reminder: ({ text }) => cutText(text, 56) || 'Reminder',
  commitment: ({ text }) => cutText(text, 56) || 'Promise',
};

function citationFor(snippet: CitedSnippet): AskCitation | null {
  const key = momentKey(snippet.key);
  const kind = citationKindOf(key);
  if (!kind || kind === 'source') return null;
  const common = { key, kind, quote: shortenLine(snippet.text, QUOTE_CHARS), ts: snippet.ts };
  if (kind !== 'segment') {
    const noteId = kind === 'note' ? key.slice('note:'.length) : null;
    return { ...common, meetingId: null, noteId, atMs: 0, label: LABELS[kind](snippet) };
  }
  const [, meeting = '', minutes = '00', seconds = '00'] = MOMENT.exec(key) ?? [];
  return {
    ...common,
    meetingId: snippet.meetingId ?? meeting,
    noteId: null,
    atMs: Number(minutes) * MINUTE_MS + Number(seconds) * SECOND_MS,
    label: joinParts([snippet.title || 'Meeting', formatDay(snippet.ts), `${minutes}:${seconds}`]),
  };
}

/** A linked node is one line: what it is, when it was, and its text. */
function hopCitation({ key, kind, ts, line }: EvidenceHop): AskCitation | null {
  const [title = '', , ...text] = line.split(' · ');
  return citationFor({ key, kind, ts, title, text: text.join(' · ') || line, meetingId: null });
}

const MEETING_MARK = /\[(mtg_[^\s@\]]+)\]/g;
const END_OF_BLOCK = /\n(?=\n|Linked:)/;

function withFileQuote(page: string, key: string, quote: string): string {
  const opening = `[${key}] `;
  const start = page.startsWith(opening) ? 0 : page.indexOf(`\n${opening}`) + 1;
  if (start === 0 && !page.startsWith(opening)) return page;
  const length = page.slice(start).search(END_OF_BLOCK);
  const end = length < 0 ? page.length : start + length;
  return `${page.slice(0, end)}\nFrom the file: ${quote}${page.slice(end)}`;
}

function pageFrom({ pack }: Pick<RetrievalPack, 'pack'>, fileQuotes: ReadonlyMap<string, string>): string {
  const page = pack.replace(MEETING_MARK, (_mark, id: string) => `[${momentKey(id)}]`);
  const quoted = [...fileQuotes].reduce((text, [key, quote]) => withFileQuote(text, key, quote), page);
  return `${PAGE_HEADING}\n${quoted}`;
}

function materialFrom(
  pack: RetrievalPack | null,
  fileQuotes: ReadonlyMap<string, string> = new Map(),
): AskMaterial | null {
  if (!pack?.snippets.length) return null;
  const passages = new Map<string, AskCitation>();
  for (const citation of [...pack.snippets.map(citationFor), ...pack.hops.map(hopCitation)])
    if (citation && !passages.has(citation.key)) passages.set(citation.key, citation);
  if (passages.size === 0) return null;
  const quoteTokens = Array.from(fileQuotes.values(), ({ length }) => Math.ceil(length / CHARS_PER_TOKEN));
  return {
    page: pageFrom(pack, fileQuotes),
    passages,
    packTokens: pack.packTokens + sum(quoteTokens),
    scanned: pack.scanned,
    ms: pack.ms,
  };
}

export interface IndexReader {
  retrieve(request: RetrievalRequest): Promise<RetrievalPack | null>;
  get?(ids: string[]): Promise<GraphNode[] | null>;
  /** The passage of a file that answers the question best. */
  fileQuote?(path: string, question: string): Promise<string | null>;
}

async function fileQuotesFor(
  { get, fileQuote }: IndexReader,
  { snippets }: RetrievalPack,
  question: string,
): Promise<Map<string, string>> {
  const quotes = new Map<string, string>();
  const documents = snippets.filter(({ kind }) => kind === 'document').slice(0, MAX_FILES_LOOKED_AT);
  if (!get || !fileQuote || documents.length === 0) return quotes;
  const nodes = await get(documents.map(({ id }) => id)).catch(() => null);
  for (const node of nodes ?? []) {
    if (quotes.size === MAX_FILE_QUOTES) break;
    const path = localPathOf(node);
    const quote = path && (await fileQuote(path, question).catch(() => null));
    if (quote?.trim()) quotes.set(node.key, shortenLine(quote, FILE_QUOTE_CHARS));
  }
  return quotes;
}

function oneMeetingPlan(meetingId: string, query: string, hard: boolean): RetrievalPlan {
  return {
    slices: [
      {
        kinds: ['utterance', 'meeting', 'commitment', 'note'],
        query,
        from: null,
        to: null,
        app: null,
        meeting: meetingNodeId(meetingId),
        k: MEETING_RESULTS,
      },
    ],
    hops: 0,
    hard,
    names: [],
    mine: false,
  };
}

/** Never fails: without an answer from the index, the meetings and notes themselves are read. */
export function graphAsk(index: IndexReader): (request: MaterialRequest) => Promise<AskMaterial | null> {
  return async ({ question, extraQuery, context, now, hard, meetingId }) => {
    const search = [question, extraQuery, context]
      .map((part) => part?.trim())
      .filter(Boolean)
      .join('\n');
    if (!search) return null;
    try {
      const plan = meetingId ? oneMeetingPlan(meetingId, search, hard) : undefined;
      const pack = await index.retrieve({
        question: search,
        now: now.getTime(),
        hard,
        ...(plan && { plan }),
      });
      if (!pack?.snippets.length) return null;
      return materialFrom(pack, await fileQuotesFor(index, pack, search));
    } catch (error) {
      logger('ask').warn(
        'the local index could not answer — reading meetings and notes instead:',
        errorMessage(error),
      );
      return null;
    }
  };
}
