// The user's own records, as Ask reads them.
import type { AskSourceView } from '../../../../shared/ask/records.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { asTrimmed } from '../../../../shared/basics/records.ts';
import { SECOND_MS, within } from '../../../../shared/basics/time.ts';
import { platform } from '../../../../platform/current.ts';
import { queryFile } from '../../../abilities/files/chunk-index/query.ts';
import { isExecutable } from '../../../agent/safety/executables.ts';
import { graph } from '../../index/process/graph.ts';
import { wrapFor } from '../../meetings/session/open-wrap.ts';
import { catchUpIndex } from '../../index/sync/sync.ts';
import { listMeetings } from '../../meetings/store/meetings.ts';
import { listNotes } from '../../notes/store/notes.ts';
import type { AskSources } from '../material/ask-sources.ts';
import { graphAsk } from '../material/from-index.ts';
import { openTarget, sourceView } from '../material/source-view.ts';
import { askMemory, citedSection, memoryCount } from './recall.ts';

const FILE_QUOTE_MS = 1.5 * SECOND_MS;
/** What is not in the index by then is missing from the answer, as an answer that never comes is worse. */
const CATCH_UP_MS = 1.5 * SECOND_MS;
/** Counting a large index must not hold up the answer. */
const COUNT_MS = 100;
const MAX_KEY = 300;
const VIEWED_KEY = /^(?:note|mem|dict|run|rem|doc|cmt):\S+$/;

async function fileQuote(path: string, question: string): Promise<string | null> {
  const found = queryFile(path, question, { limit: 1 }).catch(() => null);
  const result = await within(FILE_QUOTE_MS, found, null);
  return (result?.ok && result.quotes[0]?.text) || null;
}

async function graphCounts() {
  if (!graph.ready()) return null;
  const stats = (await within(COUNT_MS, graph.stats(), null)) ?? graph.status().stats;
  if (!stats) return null;
  const { dictation = 0, run = 0, document = 0 } = stats.rows;
  return { said: dictation, sessions: run, files: document };
}

export const askSources: AskSources = {
  meetings: listMeetings,
  wrap: wrapFor,
  notes: () => orElse(listNotes, []),
  memory: askMemory,
  memoryCount,
  graph: graphAsk({
    async retrieve(request) {
      if (!graph.ready()) return null;
      await within(CATCH_UP_MS, catchUpIndex(), undefined);
      return graph.retrieve(request);
    },
    get: (ids) => graph.get(ids),
    fileQuote,
  }),
  graphCounts,
};

function viewOfNote(key: string): AskSourceView | null {
  const note = askSources.notes().find(({ id }) => key === `note:${id}`);
  return note ? { key, kind: 'note', ts: note.createdAt, title: note.title, text: note.text } : null;
}

function viewOfMemory(key: string): AskSourceView | null {
  const section = orElse(() => citedSection(key), null);
  return section && { key, kind: 'memory', ts: 0, ...section };
}

/** Null for what is no longer there. */
export async function askSourceView(given: unknown): Promise<AskSourceView | null> {
  const key = asTrimmed(given).slice(0, MAX_KEY);
  if (!VIEWED_KEY.test(key)) return null;
  const indexed = graph.ready() ? sourceView(await graph.resolve(key)) : null;
  if (indexed) return indexed;
  if (key.startsWith('note:')) return viewOfNote(key);
  return key.startsWith('mem:') ? viewOfMemory(key) : null;
}

/** A program or script that a run once read is shown in its folder, and never started. */
export async function openAskSource(given: unknown): Promise<{ ok: boolean }> {
  const key = asTrimmed(given).slice(0, MAX_KEY);
  if (!key.startsWith('doc:') || !graph.ready()) return { ok: false };
  const { shell } = platform();
  try {
    const opened = openTarget(await graph.resolve(key));
    if (!opened) return { ok: false };
    const { kind, target } = opened;
    if (kind === 'link') await shell.openExternal(target);
    else if (isExecutable(target)) await shell.showInFolder(target);
    else await shell.openPath(target);
    return { ok: true };
  } catch {
    return { ok: false };
  }
}
