// A write-up takes minutes, and was begun with the names of that time. Whoever the user has named meanwhile has their name.
import { isSameName } from '../../../../shared/language/names.ts';
import type { RosterPerson } from '../../../../shared/meetings/view.ts';
import type { Wrap } from '../../../../shared/meetings/wrap.ts';
import { listPeople } from '../store/people.ts';
import { renameSpeaker } from './rename-speaker.ts';
import { speakersIn } from './speakers-in.ts';

/** Who was in the call stays in their place in the roster. */
export function withNamesGiven(
  written: Wrap,
  before: readonly RosterPerson[],
  now: readonly RosterPerson[],
): Wrap {
  if (before === now) return written;
  const people = listPeople();
  const renamed = now.reduce((wrap, { name, aliases }, at) => {
    const was = [...(before[at] ? [before[at].name] : []), ...aliases];
    const speaker = speakersIn(wrap).find((each) => was.some((other) => isSameName(other, each.name)));
    return speaker ? renameSpeaker(wrap, speaker.key, name, { people }).wrap : wrap;
  }, written);
  return { ...renamed, participants: [...now] };
}
