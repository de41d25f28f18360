// The page of one person: what they said, owe and decided in meetings, and where notes and memory speak of them.
import { nameKey } from '../../../../shared/language/names.ts';
import { firstName } from '../../../../shared/language/person-name.ts';
import type { PersonDossier } from '../../../../shared/meetings/people.ts';
import type { Meeting } from '../../../../shared/meetings/records.ts';
import type { MeetSegment } from '../../../../shared/meetings/segments.ts';
import type { Wrap } from '../../../../shared/meetings/wrap.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { pacer } from '../../../core/process/pacer.ts';
import { isPlaceholderName, listPeopleEntries, type PeopleSources, timeOf } from './people-list.ts';

const MAX_MEETINGS = 30;
const MAX_SAID = 40;
const MAX_SAID_IN_MEETING = 6;
const MAX_TEXT_CHARS = 600;
const MAX_NOTES = 30;
const MAX_MEMORY = 20;
/** A shorter name is part of too many texts. */
const MIN_KEY_CHARS = 3;

/** Whether a text names one of them, as whole words. */
export function mentions(text: string, keys: readonly string[]): boolean {
  const words = ` ${nameKey(text)} `;
  return keys.some((key) => key.length >= MIN_KEY_CHARS && words.includes(` ${key} `));
}

interface Sought {
  personId: string | null;
  /** Of their names. */
  keys: readonly string[];
  /** With their first names. */
  mentionKeys: readonly string[];
}

function isTheirs({ personId, keys }: Sought, ownId: string | null, name: string | null): boolean {
  return (personId !== null && ownId === personId) || keys.includes(nameKey(name ?? ''));
}

/** Their longest lines, in the order in which they were said. */
function linesOf({ segments }: Wrap, sought: Sought): MeetSegment[] {
  return segments
    .filter(({ personId, speaker, text }) => text.trim() && isTheirs(sought, personId, speaker))
    .toSorted((one, other) => other.text.length - one.text.length)
    .slice(0, MAX_SAID_IN_MEETING)
    .sort((one, other) => one.start - other.start);
}

/** Reads one Wrap after another, and lets other work go between. */
async function fromWraps(
  meetings: readonly Meeting[],
  sought: Sought,
  wrapOf: PeopleSources['wrap'],
): Promise<Pick<PersonDossier, 'said' | 'tasks' | 'decisions'>> {
  const found: Pick<PersonDossier, 'said' | 'tasks' | 'decisions'> = { said: [], tasks: [], decisions: [] };
  const pace = pacer();
  for (const { id: meetingId, title: meetingTitle, startedAt } of meetings) {
    await pace();
    const wrap = wrapOf(meetingId);
    if (!wrap) continue;
    const where = { meetingId, meetingTitle };
    for (const { start, text } of linesOf(wrap, sought).slice(0, MAX_SAID - found.said.length))
      found.said.push({ ...where, startedAt, atMs: start, text: cutText(text.trim(), MAX_TEXT_CHARS) });
    for (const task of wrap.tasks) {
      const { title, ownerName, ownerPersonId, mine, due, duePhrase, status } = task;
      const concerns =
        isTheirs(sought, ownerPersonId, ownerName) || (mine && mentions(title, sought.mentionKeys));
      if (status !== 'dismissed' && concerns)
        found.tasks.push({ ...where, title, ownerName, mine, due, duePhrase: duePhrase ?? null, status });
    }
    for (const { text, by } of wrap.decisions ?? [])
      if (sought.keys.includes(nameKey(by ?? '')) || mentions(text, sought.mentionKeys))
        found.decisions.push({ ...where, text });
  }
  return found;
}

/** Thousands of notes are read a few at a time. */
async function notesAbout(
  sources: PeopleSources,
  { personId, mentionKeys }: Sought,
): Promise<PersonDossier['notes']> {
  const found: PersonDossier['notes'] = [];
  const pace = pacer();
  for (const { id, title, text, createdAt, links, archived } of sources.notes()) {
    await pace();
    const isLinked = links.some((link) => link.kind === 'person' && link.id === personId);
    if (archived || !(isLinked || mentions(`${title} ${text}`, mentionKeys))) continue;
    const meetingId = links.find(({ kind }) => kind === 'meeting')?.id ?? null;
    found.push({ id, title, text: cutText(text, MAX_TEXT_CHARS), createdAt, meetingId });
    if (found.length === MAX_NOTES) break;
  }
  return found;
}

async function memoryOf(sources: PeopleSources, names: readonly string[], keys: readonly string[]) {
  try {
    const lines = (await sources.memory?.(names.join(' '))) ?? [];
    return lines.filter((line) => mentions(line, keys)).slice(0, MAX_MEMORY);
  } catch {
    return [];
  }
}

/** Null for a key that is not in the list. */
export async function personDossier(key: string, sources: PeopleSources): Promise<PersonDossier | null> {
  const entry = listPeopleEntries(sources).find((each) => each.key === key);
  if (!entry) return null;
  const { personId } = entry;
  const person = sources.people().find(({ id }) => id === personId);
  const names = (person?.names ?? [entry.name]).filter((name) => !isPlaceholderName(name, sources.selfName));
  const keys = names.map(nameKey).filter(Boolean);
  const firstNames = keys.map(firstName).filter((each) => each.length >= MIN_KEY_CHARS);
  const sought = { personId, keys, mentionKeys: [...new Set([...keys, ...firstNames])] };
  const meetings = sources
    .meetings()
    .filter(
      ({ id, participantNames }) =>
        id === person?.lastSeenMeetingId || participantNames.some((name) => keys.includes(nameKey(name))),
    )
    .toSorted((one, other) => timeOf(other.startedAt) - timeOf(one.startedAt))
    .slice(0, MAX_MEETINGS);
  return {
    entry,
    aliases: names.filter((name) => nameKey(name) !== nameKey(entry.name)),
    meetings: meetings.map(({ id, title, startedAt, durationSec }) => ({
      id,
      title,
      startedAt,
      durationSec,
    })),
    ...(await fromWraps(meetings, sought, sources.wrap)),
    notes: await notesAbout(sources, sought),
    memory: await memoryOf(sources, names, sought.mentionKeys),
  };
}
