// The user's records, source by source, and how each is brought into the index. Every source gives way between its pieces
// of work.
import { readdir } from 'node:fs/promises';
import { join } from 'node:path';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { parseDoc } from '../../../agent/memory/sections/markdown.ts';
import { memoryDir } from '../../../agent/memory/folder.ts';
import { loadIndex } from '../../../agent/memory/sections/files.ts';
import { lastNoted, readSection } from '../../../agent/memory/sections/recall.ts';
import { listRuns } from '../../../agent/store/runs.ts';
import { indexCacheDir, readIndexFile } from '../../../abilities/files/chunk-index/cache.ts';
import { pacer } from '../../../core/process/pacer.ts';
import { readData } from '../../../core/store/data/data-file.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';
import { loadWrap, wrapStamp } from '../../meetings/store/wrap-file.ts';
import { listMeetings } from '../../meetings/store/meetings.ts';
import { listPeople } from '../../meetings/store/people.ts';
import { listNotes, readNotesAhead } from '../../notes/store/notes.ts';
import { listReminders } from '../../notes/store/reminders.ts';
import { dictationBatch } from '../feeders/dictations.ts';
import { fileNode, filesBatch } from '../feeders/files.ts';
import { meetingBatch } from '../feeders/meetings.ts';
import { memoryBatch, type MemoryFeedEntry } from '../feeders/memory.ts';
import { noteNodeId, noteRevision, notesBatch, remindersBatch } from '../feeders/notes.ts';
import { peopleBatch } from '../feeders/people.ts';
import { runBatch, runNodeId } from '../feeders/runs.ts';
import { dictationNodeId, meetingNodeId, type GraphBatch, type GraphNodeEntry } from '../graph/vocabulary.ts';
import { graph } from '../process/graph.ts';
import { joinBatches } from '../process/ingest-queue.ts';

/** Waits while the user is busy. It throws once the sync has been stopped, so it comes before everything that is sent. */
type Politely = () => Promise<void>;

const DICTATION_BATCH = 500;
const NOTE_BATCH = 100;
const RUN_BATCH = 50;

function* slices<Item>(items: readonly Item[], size: number): Generator<Item[]> {
  for (let at = 0; at < items.length; at += size) yield items.slice(at, at + size);
}

/** As they are now: what was deleted or changed while it waited would stay in the index as it was. */
function ofThese<Item extends { id: string }>(now: readonly Item[], waiting: readonly Item[]): Item[] {
  const ids = new Set(waiting.map(({ id }) => id));
  return now.filter(({ id }) => ids.has(id));
}

/** Sends those that the index lacks. Changes to the others came as they were made. */
async function syncDictations(politely: Politely): Promise<void> {
  const pace = pacer();
  let covered = 0;
  for (const slice of slices([...readData().transcripts], DICTATION_BATCH)) {
    await politely();
    const known = new Set(await graph.has(slice.map(({ id }) => dictationNodeId(id))));
    const missing = slice.filter(({ id }) => !known.has(dictationNodeId(id)));
    covered += slice.length;
    if (missing.length === 0) continue;
    const batches: GraphBatch[] = [];
    for (const entry of missing) {
      batches.push(dictationBatch(entry, null));
      await pace();
    }
    await politely();
    await graph.ingestNow(joinBatches(batches), { source: 'dictation', value: String(covered) });
  }
}

/** The batch without what hangs on nodes that are there already. */
function withoutKnown({ nodes = [], edges = [] }: GraphBatch, known: ReadonlySet<string>): GraphBatch {
  return {
    nodes: nodes.filter(({ id, parent }) => !known.has(id) && !known.has(parent ?? '')),
    edges: edges.filter(({ a, own = a }) => !known.has(own)),
  };
}

async function syncRuns(politely: Politely): Promise<void> {
  for (const slice of slices(listRuns(), RUN_BATCH)) {
    await politely();
    const known = new Set(await graph.has(slice.map(({ id }) => runNodeId(id))));
    await politely();
    const batch = joinBatches(ofThese(listRuns(), slice).map((run) => runBatch(run)));
    const missing = withoutKnown(batch, known);
    if (missing.nodes?.length) await graph.ingestNow(missing);
  }
}

async function syncNotes(politely: Politely): Promise<void> {
  await politely();
  await readNotesAhead();
  const notes = listNotes();
  await graph.mirror({ src: 'note', rootKind: 'note', present: notes.map(({ id }) => noteNodeId(id)) });
  const stored = await graph.revs('note', 'note');
  const changed = notes.filter((note) => stored?.get(noteNodeId(note.id)) !== noteRevision(note));
  for (const slice of slices(changed, NOTE_BATCH)) {
    await politely();
    await graph.ingestNow(notesBatch(ofThese(listNotes(), slice)));
  }
}

async function syncReminders(politely: Politely): Promise<void> {
  await politely();
  await graph.mirror({ src: 'reminder', rootKind: 'reminder', batch: remindersBatch(listReminders()) });
}

/** The memory's sections, as the user would read them. Every confirmed item is in one. */
function memorySections(): MemoryFeedEntry[] {
  const dir = memoryDir();
  return Object.values(loadIndex(dir).entries).flatMap((entry) => {
    const section = readSection(dir, entry) ?? '';
    const { sections } = parseDoc(entry.category, section);
    const lines = sections.flatMap(({ facts, notes }) => [...facts.map((fact) => fact.text), ...notes]);
    const noted = new Date(`${lastNoted(section)}T00:00`).getTime();
    const ts = noted || (statOrNull(join(dir, entry.file))?.mtimeMs ?? 0);
    return [
      { section: entry.section, title: entry.title, category: entry.category, text: lines.join('\n'), ts },
    ];
  });
}

async function syncMemory(politely: Politely): Promise<void> {
  await politely();
  const batch = memoryBatch(memorySections());
  await graph.mirror({ src: 'memory', rootKind: 'memory', batch });
}

async function syncMeetings(politely: Politely): Promise<void> {
  await politely();
  await graph.mirror({ src: 'meeting', rootKind: 'person', batch: peopleBatch(listPeople()) });
  const meetings = listMeetings();
  await graph.mirror({
    src: 'meeting',
    rootKind: 'meeting',
    present: meetings.map(({ id }) => meetingNodeId(id)),
  });
  const stored = await graph.revs('meeting', 'meeting');
  for (const meeting of meetings) {
    const { id } = meeting;
    const stamp = String(wrapStamp(id));
    if (stored?.get(meetingNodeId(id)) === stamp) continue;
    await politely();
    const wrap = orElse(() => loadWrap(id), null);
    if (!wrap) continue;
    // Reading an hour of talk, taking it apart and sending it on each take long enough.
    await politely();
    const batch = meetingBatch(wrap, stamp);
    await politely();
    if (ofThese(listMeetings(), [meeting]).length > 0) await graph.ingestNow(batch);
  }
}

async function syncFiles(politely: Politely): Promise<void> {
  const dir = indexCacheDir();
  const names = await readdir(dir).catch(() => null);
  if (!names) return;
  const nodes: GraphNodeEntry[] = [];
  for (const name of names.filter((file) => file.endsWith('.sealed'))) {
    await politely();
    const index = await readIndexFile(join(dir, name));
    const node = index && (await fileNode(index));
    if (node) nodes.push(node);
  }
  await graph.mirror({ src: 'file', rootKind: 'document', batch: filesBatch(nodes) });
}

export type Source = 'dictation' | 'note' | 'reminder' | 'memory' | 'run' | 'meeting' | 'file';

/** In the order in which they are taken in after a start. */
export const SOURCES: ReadonlyMap<Source, (politely: Politely) => Promise<void>> = new Map([
  ['dictation', syncDictations],
  ['note', syncNotes],
  ['reminder', syncReminders],
  ['memory', syncMemory],
  ['run', syncRuns],
  ['meeting', syncMeetings],
  ['file', syncFiles],
]);
