// Keeps up with who is in the call and who speaks, for as long as it is recorded.
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import type { RosterPerson } from '../../../../shared/meetings/view.ts';
import { logger } from '../../../core/log/logger.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { lexicon } from '../../../language/lexicon/loaded.ts';
import { isBrowserConnected } from '../../../abilities/browser/bridge/helpers-present.ts';
import { readCaptionLog } from '../calls/helper-page.ts';
import { tidyTitle } from '../calls/titles.ts';
import { upsertCaptions } from '../captions/caption-lines.ts';
import { countReading, warnOnce } from '../roster/diagnostics.ts';
import { buildRoster, type SelfInMeeting } from '../roster/names.ts';
import { isAlone, readRoster, type RosterReading } from '../roster/read-roster.ts';
import { matchRoster } from '../speakers/match-roster.ts';
import { listPeople } from '../store/people.ts';
import { hasCall, type LiveMeeting, meetingTime } from './live-meeting.ts';
import { meetState, publishView, updateState } from './state.ts';
import { isUntitled } from './titles.ts';

const log = logger('meet');

const ROSTER_POLL_MS = 2500;
/** How long a speaker is taken to go on after the last sighting. */
const SPAN_HOLD_MS = 3500;
const ROSTER_GRACE_MS = 12 * SECOND_MS;
const CANNOT_READ_ROSTER = said("Dorvane couldn't read who's in this call — add the names yourself.");

let polling: NodeJS.Timeout | undefined;

export function selfSettings(
  platform: SelfInMeeting['platform'],
  nameInCall: string | null = null,
): SelfInMeeting {
  const { selfName = '', selfRole = '' } = getSettings().meet;
  const otherNames = [nameInCall ?? '', lexicon().profile.fullName].filter(Boolean);
  return { selfName, otherNames, selfRole: selfRole || null, platform };
}

function namesOf({ name, aliases }: RosterPerson): string[] {
  return [name, ...aliases].map((each) => each.toLowerCase());
}

/** Those of `people` who are not among `known`, and not the user. */
function missingFrom(known: readonly RosterPerson[], people: readonly RosterPerson[]): RosterPerson[] {
  const names = new Set(known.flatMap(namesOf));
  return people.filter(
    (person) => person.source !== 'mic' && !namesOf(person).some((name) => names.has(name)),
  );
}

/** In lower case. The captions also tell of those who spoke while the browser's helper was away. */
function speakersSoFar({ spans, openSpan, captions }: LiveMeeting): Set<string> {
  const seen = openSpan ? [...spans, openSpan] : spans;
  const names = [...seen.map(({ name }) => name), ...Array.from(captions.values(), ({ speaker }) => speaker)];
  return new Set(names.map((name) => name.toLowerCase()));
}

/** Whoever left was there all the same: everybody whom the user confirmed, and whoever spoke. */
function withThoseWhoLeft(meeting: LiveMeeting, fresh: RosterPerson[]): RosterPerson[] {
  const { roster, rosterConfirmed } = meeting;
  if (rosterConfirmed) {
    const arrivals = missingFrom(roster, fresh);
    return arrivals.length > 0 ? [...roster, ...arrivals] : roster;
  }
  const speakers = speakersSoFar(meeting);
  const left = missingFrom(fresh, roster).filter((person) =>
    namesOf(person).some((name) => speakers.has(name)),
  );
  return [...fresh, ...left];
}

/** Those who are in the call now. Null for more than it has: a reading that is known to be wrong is never shown. */
function peopleInCall(meeting: LiveMeeting, { names }: RosterReading): RosterPerson[] | null {
  const { call, ownName, reportedCount } = meeting;
  const people = buildRoster(names, selfSettings(call.platform, ownName), listPeople());
  if (reportedCount === null || people.length <= reportedCount) return people;
  countReading('overCount');
  warnOnce('a roster reading produced more people than the call reports — discarding it and reading again');
  return null;
}

function takeRoster(meeting: LiveMeeting, roster: RosterPerson[]): void {
  const changed = roster.length !== meeting.roster.length;
  if (roster.length > 1) meeting.rosterAdmitted = false;
  // An equal one stays, so that what was made of it can be kept.
  if (JSON.stringify(roster) !== JSON.stringify(meeting.roster)) meeting.roster = roster;
  const arrived = changed && meeting.rosterConfirmed && roster.some(({ source }) => source === 'new');
  const unasked = !meeting.rosterConfirmed && !meeting.rosterAsked && roster.length > 1;
  if (arrived || unasked) {
    meeting.rosterAsked = true;
    updateState({ askingWhosHere: true });
  } else if (changed) publishView();
}

/** Asked once, after a while without any name. Only a call can be one that was not read. */
function admitUnread(meeting: LiveMeeting): void {
  const { roster, rosterConfirmed, rosterAdmitted } = meeting;
  const early = meetingTime(meeting) <= ROSTER_GRACE_MS;
  if (early || roster.length > 1 || rosterConfirmed || rosterAdmitted) return;
  meeting.rosterAdmitted = true;
  updateState({ askingWhosHere: true, ...(hasCall(meeting) && { error: CANNOT_READ_ROSTER }) });
}

function takeTitle(meeting: LiveMeeting, shown: string): void {
  const title = tidyTitle(shown, meeting.call.platform);
  if (!title || isUntitled(title) || meeting.google || !isUntitled(meeting.title)) return;
  meeting.title = title;
  publishView();
}

export function closeSpan(meeting: LiveMeeting, at: number): void {
  const { openSpan } = meeting;
  if (!openSpan) return;
  meeting.spans = [...meeting.spans, { ...openSpan, end: Math.max(openSpan.end, at) }];
  meeting.openSpan = null;
}

/** Of the others. The user is known by the microphone. */
function speakerIn(meeting: LiveMeeting, { activeSpeaker }: RosterReading): string | null {
  const isUser = activeSpeaker !== null && matchRoster(activeSpeaker, meeting.roster)?.source === 'mic';
  return isUser ? null : activeSpeaker;
}

function followSpeaker(meeting: LiveMeeting, reading: RosterReading, now: number): void {
  const { openSpan } = meeting;
  const { speakerSource } = reading;
  const activeSpeaker = speakerIn(meeting, reading);
  const end = now + SPAN_HOLD_MS;
  if (activeSpeaker === null) {
    if (openSpan && now - openSpan.end > SPAN_HOLD_MS) closeSpan(meeting, openSpan.end);
  } else if (openSpan?.name === activeSpeaker) {
    meeting.openSpan = { ...openSpan, end };
  } else {
    closeSpan(meeting, now);
    const start = Math.max(0, now - ROSTER_POLL_MS);
    meeting.openSpan = { name: activeSpeaker, start, end, source: speakerSource };
  }
}

/** Reads the Google Meet captions that were written since the last time. */
export async function pollCaptions(meeting: LiveMeeting): Promise<void> {
  const { ok, outdated, on, entries, cursor } = await readCaptionLog(meeting.captionCursor);
  if (!ok) {
    if (outdated && meeting.helper !== 'outdated') {
      meeting.helper = 'outdated';
      log.warn('the browser helper is older than the program, and cannot read captions');
    } else if (!outdated && !isBrowserConnected()) meeting.helper = 'not-connected';
    return;
  }
  meeting.helper = 'connected';
  meeting.captionCursor = cursor;
  const captionsOn = on || entries.length > 0;
  if (captionsOn !== meeting.captionsOn) log.info(`Meet's captions are ${captionsOn ? 'on' : 'off'}`);
  meeting.captionsOn = captionsOn;
  const heard = entries.filter(
    ({ first }) => !meeting.pauses.some(({ from, to }) => from <= first && first <= to),
  );
  // The browser tells the date, which may have been set back.
  meeting.captionChanges += upsertCaptions(meeting.captions, heard, Date.now() - meetingTime(meeting));
}

export async function pollRoster(): Promise<void> {
  const { live: meeting, phase } = meetState();
  if (!meeting || (phase !== 'recording' && phase !== 'starting')) return;
  const { platform, hwnd } = meeting.call;
  const reading = await readRoster(platform, hwnd);
  if (platform === 'google_meet') await pollCaptions(meeting);
  // The meeting may have ended while the call was asked.
  if (meetState().live !== meeting) return;

  meeting.reportedCount = reading.count ?? meeting.reportedCount;
  meeting.ownName ??= reading.ownName;
  if (reading.names.length > 0 || isAlone(reading)) {
    const people = peopleInCall(meeting, reading);
    // As many names as people may well be everybody, the user included, whose own is not known.
    if (!people && reading.names.length !== meeting.reportedCount) return;
    if (people) takeRoster(meeting, withThoseWhoLeft(meeting, people));
  } else admitUnread(meeting);
  takeTitle(meeting, reading.title);
  followSpeaker(meeting, reading, meetingTime(meeting));
}

function pollSafely(): void {
  pollRoster().catch((error: unknown) => log.error('could not follow the call:', error));
}

export function startRosterPolling(): void {
  stopRosterPolling();
  polling = setInterval(pollSafely, ROSTER_POLL_MS).unref();
  pollSafely();
}

export function stopRosterPolling(): void {
  clearInterval(polling);
  polling = undefined;
}
