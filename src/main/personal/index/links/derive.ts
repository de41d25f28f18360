// Adds the links that no source states, when a node is stored.
import { asString } from '../../../../shared/basics/records.ts';
import { mainTextOf } from '../graph/index-text.ts';
import { sharedWords, wordJaccard } from '../graph/overlap.ts';
import { localDay, type GraphNodeEntry } from '../graph/vocabulary.ts';
import { tokenize } from '../question/tokenize.ts';
import { openTsMany } from '../seal/sealed-row.ts';
import { insertEdge } from '../store/edges.ts';
import type { GraphService } from '../store/graph-service.ts';
import { view } from '../store/rows.ts';
import { knownPeople, meetingWindows, windowsAround, wordsOfMeeting } from './known.ts';
import type { MeetingWindow } from './records.ts';
import {
  COMMITMENT_JACCARD,
  COMMITMENT_WINDOW_MS,
  DURING_LEAD_MS,
  DURING_TAIL_MS,
  duringLinks,
  FOLLOW_UP_SHARED_WORDS,
  FOLLOW_UP_WINDOW_MS,
  mentionLinks,
  TIME_LINKED_KINDS,
} from './rules.ts';

/** Links a dictation, run or note to its time, to the people in it, and to what it follows up on. */
export function linkItem(service: GraphService, item: GraphNodeEntry): void {
  const { id, kind, body, ts } = item;
  const day = localDay(ts);
  for (const edge of duringLinks(id, ts, windowsAround(service, ts))) insertEdge(service, edge, day);
  const mentions = mentionLinks(id, mainTextOf(kind, body), knownPeople(service));
  for (const edge of mentions) insertEdge(service, edge, day);
  if (mentions.length > 0 || kind === 'run')
    linkFollowUps(
      service,
      item,
      mentions.map(({ b }) => b),
    );
}

function linkFollowUps(service: GraphService, item: GraphNodeEntry, mentioned: readonly string[]): void {
  const words = new Set(tokenize(mainTextOf(item.kind, item.body)));
  if (words.size === 0) return;
  if (mentioned.length > 0) followMeetings(service, item, words, mentioned);
  if (item.kind === 'run') followCommitments(service, item);
}

/** A recent meeting that somebody mentioned was in, and that was about the same. */
function followMeetings(
  service: GraphService,
  { id, ts }: GraphNodeEntry,
  words: ReadonlySet<string>,
  mentioned: readonly string[],
): void {
  const attended = service
    .stmt(`SELECT DISTINCT b FROM edge WHERE rel = 'attended' AND a IN (SELECT value FROM json_each(?))`)
    .all(JSON.stringify(mentioned));
  const meetings = new Set(attended.map(({ b }) => b));
  const isRecent = ({ end }: MeetingWindow) => end <= ts && end >= ts - FOLLOW_UP_WINDOW_MS;
  for (const meeting of meetingWindows(service).filter(
    (window) => meetings.has(window.id) && isRecent(window),
  ))
    if (sharedWords(words, wordsOfMeeting(service, meeting.id)) >= FOLLOW_UP_SHARED_WORDS)
      insertEdge(
        service,
        { a: id, rel: 'follows', b: meeting.id, conf: 0.6, via: 'link:topic', ts },
        localDay(ts),
      );
}

/** A run that does what was promised in a meeting. */
function followCommitments(service: GraphService, { id, ts, body }: GraphNodeEntry): void {
  const request = new Set(tokenize(asString(body.request)));
  const rows = service
    .stmt(`SELECT * FROM node WHERE kind = 'commitment' AND day BETWEEN ? AND ?`)
    .all(localDay(ts - COMMITMENT_WINDOW_MS), localDay(ts));
  for (const row of rows) {
    const promise = view(service, row);
    if (!promise || promise.ts > ts) continue;
    if (wordJaccard(request, new Set(tokenize(asString(promise.body.text)))) >= COMMITMENT_JACCARD)
      insertEdge(
        service,
        { a: id, rel: 'follows', b: promise.id, conf: 0.7, via: 'link:commitment', ts },
        localDay(ts),
      );
  }
}

/** Links what was done in a meeting's time to the meeting. */
export function linkMeetingWindow(service: GraphService, window: MeetingWindow): void {
  const rows = service
    .stmt(
      `SELECT id, ts_seal FROM node WHERE kind IN (SELECT value FROM json_each(?)) AND day BETWEEN ? AND ?`,
    )
    .all(
      JSON.stringify(TIME_LINKED_KINDS),
      localDay(window.start - DURING_LEAD_MS),
      localDay(window.end + DURING_TAIL_MS),
    );
  const times = openTsMany(
    service.keys,
    rows.map(({ ts_seal }) => ts_seal),
  );
  for (const [at, { id }] of rows.entries()) {
    const ms = times[at] ?? 0;
    for (const edge of duringLinks(asString(id), ms, [window])) insertEdge(service, edge, localDay(ms));
  }
}
