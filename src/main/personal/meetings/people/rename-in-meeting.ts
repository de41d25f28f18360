// Renames a speaker of the open Wrap or of a stored one, and remembers what they were called.
import { type Said, said } from '../../../../shared/language/said.ts';
import type { RenameReply } from '../../../../shared/meetings/speakers.ts';
import type { Wrap } from '../../../../shared/meetings/wrap.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { currentWrap, persistWrap, wrapFor } from '../session/open-wrap.ts';
import { checkHandles } from '../actions/handles.ts';
import { listPeople, savePerson } from '../store/people.ts';
import { withAlias } from './relabel.ts';
import { renameSpeaker, tidySpeakerName } from './rename-speaker.ts';
import { speakersIn } from './speakers-in.ts';

/** The person is found again by what the recogniser or the call made of their name. */
function rememberName(personId: string, was: string): void {
  const person = listPeople().find(({ id }) => id === personId);
  const names = person && withAlias(person.names, was);
  if (names && names.length > person.names.length)
    savePerson({ ...person, names, updatedAt: new Date().toISOString() });
}

function save(wrap: Wrap): Wrap {
  return persistWrap({ ...wrap, tasks: checkHandles(wrap.tasks) });
}

/** `into` is whom the speaker became one with. */
function renamedText(count: number, into: string | null): Said {
  if (into === null)
    return count === 1
      ? said('Renamed 1 part of the transcript.')
      : said('Renamed {count} parts of the transcript.', { count });
  return count === 1
    ? said('Merged into {name} — 1 part of the transcript now say so.', { name: into })
    : said('Merged into {name} — {count} parts of the transcript now say so.', { name: into, count });
}

export function renameInMeeting(key: string, newName: string, meetingId: string | null): RenameReply {
  const before = wrapFor(meetingId);
  if (!before) {
    const message = meetingId ? said('That meeting is no longer saved.') : said('There is no meeting open.');
    return { ok: false, message, wrap: null };
  }
  const was = speakersIn(before).find((speaker) => speaker.key === key)?.name ?? '';
  const { wrap, changed, merged, refused } = renameSpeaker(before, key, newName, { people: listPeople() });
  if (refused !== null) return { ok: false, message: refused, wrap: before };
  if (changed === 0) return { ok: true, message: said('That was already their name.'), wrap: before };

  if (isIncognito())
    return { ok: false, message: said('Incognito is on, so nothing was renamed.'), wrap: before };
  const saved = save(wrap);
  const name = tidySpeakerName(newName);
  const personId = saved.segments.find(({ speaker }) => speaker === name)?.personId;
  if (personId) rememberName(personId, was);
  const open = currentWrap();
  return {
    ok: true,
    message: renamedText(changed, merged ? name : null),
    wrap: open?.meetingId === saved.meetingId ? open : saved,
  };
}
