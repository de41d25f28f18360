// Whose words a transcript's line holds: the user's own are marked for a reader.
import type { MeetSegment } from './segments.ts';
import type { Wrap } from './wrap.ts';

/** The user's person id in a meeting. */
export function selfIdOf({ participants }: Pick<Wrap, 'participants'>): string {
  return participants.find(({ source }) => source === 'mic')?.personId ?? 'self';
}

/** "Dana (You)" for the user's own line. */
export function speakerLabel(
  { speaker, personId }: Pick<MeetSegment, 'speaker' | 'personId'>,
  selfId: string,
): string {
  const name = speaker.trim() || 'Speaker';
  return personId === selfId && !/^you$|\(you\)$/i.test(name) ? `${name} (You)` : name;
}
