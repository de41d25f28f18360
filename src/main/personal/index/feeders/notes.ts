// Notes and reminders as nodes, with what they are linked to.
import { asNumber } from '../../../../shared/basics/records.ts';
import type { Note } from '../../../../shared/notes/note.ts';
import type { Reminder } from '../../../../shared/notes/reminder.ts';
import {
  meetingNodeId,
  NODE_FLAGS,
  type GraphBatch,
  type GraphEdge,
  type GraphNodeEntry,
} from '../graph/vocabulary.ts';
import { text, texts } from './common.ts';
import { personNodeId } from './people.ts';

const MAX_TAGS = 40;

export const noteNodeId = (id: string) => `note:${id}`;
export const noteRevision = ({ updatedAt }: Note) => String(updatedAt);
const reminderNodeId = (id: string) => `rem:${id}`;

function noteNode(note: Note): GraphNodeEntry {
  const ts = asNumber(note.createdAt);
  const { promotedTo, archived = false } = note;
  return {
    id: noteNodeId(note.id),
    kind: 'note',
    ts,
    src: 'note',
    srcRev: noteRevision(note),
    flags: NODE_FLAGS.mine | (archived ? NODE_FLAGS.archived : 0),
    body: {
      ts,
      title: text(note.title, 300),
      text: text(note.text),
      source: note.source || 'typed',
      kind: note.source === 'meeting' ? 'meeting_notes' : 'note',
      tags: texts(note.tags.slice(0, MAX_TAGS), 60),
      updatedMs: note.updatedAt || ts,
      promotedTo: promotedTo ? { kind: promotedTo.kind, id: promotedTo.id } : null,
      archived,
    },
  };
}

function noteEdges({ id, links, promotedTo }: Note): GraphEdge[] {
  const note = noteNodeId(id);
  const edges = links
    .filter((link) => link.id)
    .flatMap((link): GraphEdge[] => {
      if (link.kind === 'meeting')
        return [{ a: note, rel: 'part_of', b: meetingNodeId(link.id), conf: 1, via: 'note.links' }];
      if (link.kind === 'person')
        return [{ a: note, rel: 'mentions', b: personNodeId(link.id), conf: 1, via: 'note.links' }];
      return [];
    });
  if (promotedTo?.kind !== 'reminder' || !promotedTo.id) return edges;
  const reminder = reminderNodeId(promotedTo.id);
  return [...edges, { a: reminder, rel: 'reminds', b: note, conf: 1, via: 'promotedTo', own: note }];
}

export function notesBatch(notes: readonly Note[]): GraphBatch {
  const fed = notes.filter(({ id }) => id);
  return { nodes: fed.map(noteNode), edges: fed.flatMap(noteEdges) };
}

function reminderNode(reminder: Reminder): GraphNodeEntry {
  const ts = asNumber(reminder.createdAt);
  return {
    id: reminderNodeId(reminder.id),
    kind: 'reminder',
    ts,
    src: 'reminder',
    flags: NODE_FLAGS.mine,
    body: {
      ts,
      text: text(reminder.text, 2000),
      dueMs: asNumber(reminder.dueAt),
      repeat: reminder.repeat || 'none',
      alarm: reminder.alarm === true,
      status: reminder.status || 'pending',
      noteId: reminder.noteId ?? null,
    },
  };
}

export function remindersBatch(reminders: readonly Reminder[]): GraphBatch {
  const fed = reminders.filter(({ id }) => id);
  return {
    nodes: fed.map(reminderNode),
    edges: fed
      .filter(({ noteId }) => noteId)
      .map(({ id, noteId = '' }) => ({
        a: reminderNodeId(id),
        rel: 'reminds',
        b: noteNodeId(noteId),
        conf: 1,
        via: 'reminder.noteId',
      })),
  };
}
