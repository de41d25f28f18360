// What the browser helper tells of a Google Meet page: whether the user is in the call, and its captions.
import {
  asList,
  asNumber,
  asRecord,
  asString,
  isFiniteNumber,
  oneOf,
} from '../../../../shared/basics/records.ts';
import type { CommandResult } from '../../../../shared/browser/protocol.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { browserCommand } from '../../../abilities/browser/bridge/commands.ts';
import { isBrowserConnected } from '../../../abilities/browser/bridge/helpers-present.ts';
import { MEET_CODE } from '../../../../shared/meetings/meet-code.ts';

const STATE_TIMEOUT_MS = 4000;
const CAPTIONS_TIMEOUT_MS = 5000;
const MAX_ENTRIES = 500;
const MAX_SPEAKER_CHARS = 120;
const MAX_TEXT_CHARS = 4000;

const STATES = ['in-call', 'lobby', 'left', 'unknown'] as const;
const WHOLE_CODE = new RegExp(`^${MEET_CODE.source}$`);

export interface MeetPageState {
  state: (typeof STATES)[number];
  code: string | null;
  /** The helper is older than the program. */
  outdated: boolean;
}

/** One line of Meet's captions. */
export interface CaptionEntry {
  id: number;
  speaker: string;
  /** The user's own line. */
  self: boolean;
  text: string;
  /** When it appeared, in ms of the wall clock. */
  first: number;
  /** When it last changed. */
  last: number;
}

export interface CaptionReply {
  ok: boolean;
  /** The call's captions are turned on. */
  on: boolean;
  entries: CaptionEntry[];
  /** Where the next reading goes on. */
  cursor: number;
  outdated: boolean;
}

/** A helper that is older than the program does not know the newer commands. */
export function isOutdatedHelper(error: string | undefined): boolean {
  return /unknown (?:meet )?command/i.test(error ?? '');
}

export function parseMeetState({ ok, result, error }: CommandResult): MeetPageState {
  if (!ok) return { state: 'unknown', code: null, outdated: isOutdatedHelper(error) };
  const { state, code } = asRecord(result);
  return {
    state: oneOf(state, STATES, 'unknown'),
    code: WHOLE_CODE.test(asString(code)) ? asString(code) : null,
    outdated: false,
  };
}

export async function readMeetState(tabId: number | null): Promise<MeetPageState> {
  if (!isBrowserConnected()) return { state: 'unknown', code: null, outdated: false };
  return parseMeetState(
    await browserCommand('meet.state', tabId === null ? {} : { tabId }, STATE_TIMEOUT_MS),
  );
}

function readEntry(value: unknown): CaptionEntry | null {
  const { id, speaker, self, text, first, last } = asRecord(value);
  if (!asString(text) || !asString(speaker) || !isFiniteNumber(first)) return null;
  return {
    id: asNumber(id),
    speaker: cutText(asString(speaker), MAX_SPEAKER_CHARS),
    self: self === true,
    text: cutText(asString(text), MAX_TEXT_CHARS),
    first,
    last: asNumber(last, first),
  };
}

export function parseCaptionReply({ ok, result, error }: CommandResult, after: number): CaptionReply {
  if (!ok) return { ok: false, on: false, entries: [], cursor: after, outdated: isOutdatedHelper(error) };
  const { on, entries, cursor } = asRecord(result);
  return {
    ok: true,
    on: on === true,
    entries: asList(entries)
      .map(readEntry)
      .filter((entry) => entry !== null)
      .slice(0, MAX_ENTRIES),
    cursor: Math.max(after, asNumber(cursor, after)),
    outdated: false,
  };
}

/** The lines that were written or changed since the cursor. */
export async function readCaptionLog(cursor: number): Promise<CaptionReply> {
  if (!isBrowserConnected()) return parseCaptionReply({ ok: false }, cursor);
  return parseCaptionReply(
    await browserCommand('meet.captions', { after: cursor }, CAPTIONS_TIMEOUT_MS),
    cursor,
  );
}
