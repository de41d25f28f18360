// A recorded meeting as nodes: the meeting, what was said, who was there, and what was promised.
import { asNumber, asString, oneOf } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { nameKey } from '../../../../shared/language/names.ts';
import type { MeetSegment } from '../../../../shared/meetings/segments.ts';
import type { RosterPerson } from '../../../../shared/meetings/view.ts';
import type { Wrap, WrapTask } from '../../../../shared/meetings/wrap.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import {
  meetingNodeId,
  NODE_FLAGS,
  type GraphBatch,
  type GraphEdge,
  type GraphNodeEntry,
} from '../graph/vocabulary.ts';
import { blindRef, localDate, parseTime, text, texts } from './common.ts';
import { personNodeId } from './people.ts';

const MAX_NAME = 120;

interface Talk {
  talkMs: number;
  turns: number;
  words: number;
}

const SILENT: Talk = { talkMs: 0, turns: 0, words: 0 };

/** Under which a speaker's stretches and their place in the roster meet. */
function talkerKey(personId: string | null, isUser: boolean, name: string): string {
  if (personId) return `p:${personId}`;
  return isUser ? 'self' : `n:${nameKey(name)}`;
}

interface Said {
  segment: MeetSegment;
  id: string;
  text: string;
}

/** Those with words. One without an id is known by its place. */
function saidIn({ meetingId, segments }: Wrap): Said[] {
  return segments
    .map((segment, at) => ({
      segment,
      id: `utt:${meetingId}:${segment.id || at}`,
      text: asString(segment.text).trim(),
    }))
    .filter((said) => said.text);
}

function talkOf(said: readonly Said[]): Map<string, Talk> {
  const tally = new Map<string, Talk>();
  for (const { segment, text: words } of said) {
    const key = talkerKey(segment.personId, segment.channel === 'mic', asString(segment.speaker));
    const { talkMs, turns, words: before } = tally.get(key) ?? SILENT;
    const start = asNumber(segment.start);
    tally.set(key, {
      talkMs: talkMs + Math.max(0, (segment.end || start) - start),
      turns: turns + 1,
      words: before + splitWords(words).length,
    });
  }
  return tally;
}

function meetingNode(wrap: Wrap, ts: number, srcRev: string | undefined): GraphNodeEntry {
  const lastWord = wrap.segments.reduce((end, segment) => Math.max(end, asNumber(segment.end)), 0);
  const decisions = texts(
    wrap.decisions?.map((decision) => decision.text),
    600,
  );
  return {
    id: meetingNodeId(wrap.meetingId),
    kind: 'meeting',
    ts,
    src: 'meeting',
    ...(srcRev !== undefined && { srcRev }),
    body: {
      ts,
      endMs: ts + Math.max(asNumber(wrap.durationSec) * SECOND_MS, lastWord),
      title: text(wrap.title, 300),
      platform: asString(wrap.platform),
      wrapId: wrap.meetingId,
      recorded: true,
      fusionLevel: wrap.google ? 1 : 0,
      ...(wrap.google && { calendarEventId: wrap.google.eventId, meetCode: wrap.google.meetCode ?? null }),
      participants: texts(
        wrap.participants.map(({ name }) => name),
        MAX_NAME,
      ),
      ...(wrap.summary?.markdown && { summary: text(wrap.summary.markdown, 12_000) }),
      ...(decisions.length > 0 && { decisions }),
      ...(wrap.thoughts && { thoughts: text(wrap.thoughts, 8000) }),
      ...(wrap.language && { language: wrap.language }),
    },
  };
}

function utteranceNode({ segment, id, text: words }: Said, meetingId: string, start: number): GraphNodeEntry {
  const offsetMs = asNumber(segment.start);
  const ts = start + offsetMs;
  return {
    id,
    kind: 'utterance',
    ts,
    parent: meetingNodeId(meetingId),
    src: 'meeting',
    flags: segment.channel === 'mic' ? NODE_FLAGS.mine : 0,
    body: {
      ts,
      endMs: start + (segment.end || offsetMs),
      offsetMs,
      meetingId,
      speaker: text(segment.speaker, MAX_NAME),
      personId: segment.personId ?? null,
      channel: asString(segment.channel),
      ...(segment.voice && { voice: segment.voice }),
      text: text(words, 8000),
      source: segment.from === 'meet-captions' ? 'google' : 'dorvane',
    },
  };
}

function utteranceEdges({ segment, id }: Said, meeting: string): GraphEdge[] {
  const partOf: GraphEdge = { a: id, rel: 'part_of', b: meeting, conf: 1, via: 'wrap' };
  if (!segment.personId) return [partOf];
  const conf = Math.max(0.5, segment.speakerConfidence || 1);
  return [partOf, { a: personNodeId(segment.personId), rel: 'said', b: id, conf, via: 'wrap', own: id }];
}

/** Somebody who is known by name alone must not have the name in an id. */
function attendanceId(meetingId: string, { personId, name }: RosterPerson): string {
  return personId ? `att:${meetingId}:${personId}` : blindRef('att', `${meetingId}|name:${nameKey(name)}`);
}

function attendanceNode(person: RosterPerson, meetingId: string, ts: number, talk: Talk): GraphNodeEntry {
  const { personId, name } = person;
  return {
    id: attendanceId(meetingId, person),
    kind: 'attendance',
    ts,
    parent: meetingNodeId(meetingId),
    src: 'meeting',
    body: { ts, meetingId, personId: personId ?? null, name: text(name.trim(), MAX_NAME), ...talk },
  };
}

function commitmentNode(task: WrapTask, meetingId: string, ts: number): GraphNodeEntry {
  return {
    id: commitmentId(meetingId, task),
    kind: 'commitment',
    ts,
    parent: meetingNodeId(meetingId),
    src: 'meeting',
    flags: task.mine ? NODE_FLAGS.mine : 0,
    body: {
      ts,
      text: text(task.title, 1000),
      mine: task.mine,
      ownerName: text(task.ownerName, MAX_NAME),
      ownerPersonId: task.ownerPersonId ?? null,
      dueMs: localDate(task.due),
      duePhrase: text(task.duePhrase, MAX_NAME) || null,
      status: oneOf(task.status, ['done', 'dismissed', 'proposed'], 'accepted'),
      meetingId,
    },
  };
}

const commitmentId = (meetingId: string, { id }: WrapTask) => `cmt:${meetingId}:${id}`;

/** All that the index is to hold of the meeting. `srcRev` tells whether the Wrap has changed since. */
export function meetingBatch(wrap: Wrap, srcRev?: string): GraphBatch {
  const { meetingId } = wrap;
  const meeting = meetingNodeId(meetingId);
  const ts = parseTime(wrap.startedAt);
  const said = saidIn(wrap);
  const talk = talkOf(said);
  const present = wrap.participants.filter(({ name, personId }) => name.trim() || personId);
  const tasks = wrap.tasks.filter(({ id, title }) => id && title.trim());
  const utterances = new Map(said.map(({ segment, id }) => [segment.id, id]));

  return {
    whole: [meeting],
    nodes: [
      meetingNode(wrap, ts, srcRev),
      ...said.map((stretch) => utteranceNode(stretch, meetingId, ts)),
      ...present.map((person) => {
        const key = talkerKey(person.personId, person.source === 'mic', person.name);
        return attendanceNode(person, meetingId, ts, talk.get(key) ?? SILENT);
      }),
      ...tasks.map((task) => commitmentNode(task, meetingId, ts)),
    ],
    edges: [
      ...said.flatMap((stretch) => utteranceEdges(stretch, meeting)),
      ...present.flatMap((person): GraphEdge[] =>
        person.personId
          ? [
              {
                a: personNodeId(person.personId),
                rel: 'attended',
                b: meeting,
                conf: 1,
                via: 'roster',
                own: attendanceId(meetingId, person),
              },
            ]
          : [],
      ),
      ...tasks.flatMap((task): GraphEdge[] => {
        const id = commitmentId(meetingId, task);
        const source = task.sourceSegmentId && utterances.get(task.sourceSegmentId);
        const partOf: GraphEdge = { a: id, rel: 'part_of', b: meeting, conf: 1, via: 'wrap' };
        return source
          ? [partOf, { a: source, rel: 'promised', b: id, conf: 1, via: 'wrap.task', own: id }]
          : [partOf];
      }),
    ],
  };
}
