// Renames a speaker throughout a Wrap. Given the name of somebody who is in it already, the two become one.
import { isSameName } from '../../../../shared/language/names.ts';
import { fillPlaceholders, type Said, said } from '../../../../shared/language/said.ts';
import type { Person } from '../../../../shared/meetings/records.ts';
import type { MeetSegment } from '../../../../shared/meetings/segments.ts';
import type { WrapSpeaker } from '../../../../shared/meetings/speakers.ts';
import type { RosterPerson } from '../../../../shared/meetings/view.ts';
import type { Wrap, WrapTask } from '../../../../shared/meetings/wrap.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { channelsNow, draftAnew } from '../follow-ups/draft.ts';
import { isSpeakerLabel, relabel, withAlias } from './relabel.ts';
import { speakerKey, speakersIn } from './speakers-in.ts';

const MAX_NAME = 80;
/** The user's word is trusted this much. */
const NAMED_CONFIDENCE = 0.9;

export interface Renaming {
  wrap: Wrap;
  /** How many lines now say something else. */
  changed: number;
  merged: boolean;
  /** Why nothing was renamed. */
  refused: Said | null;
}

type Named = Pick<WrapSpeaker, 'name' | 'personId'>;

/** Everything that the parts of the Wrap need to follow. */
interface Change {
  speaker: WrapSpeaker;
  /** Whoever has the new name already. */
  target: Named | undefined;
  name: string;
  personId: string | null;
}

export function tidySpeakerName(name: string): string {
  return cutText(collapseSpaces(name), MAX_NAME).trim();
}

function hasName({ name, aliases }: RosterPerson, wanted: string): boolean {
  return [name, ...aliases].some((each) => isSameName(each, wanted));
}

/** Whether an entry or a line is somebody's: by their id, or by their name when they have none. */
function isOf(person: Named, { name, personId }: Named): boolean {
  return person.personId ? personId === person.personId : isSameName(name, person.name);
}

function plan(wrap: Wrap, speaker: WrapSpeaker, name: string, people: readonly Person[]): Change {
  const target: Named | undefined =
    speakersIn(wrap).find((each) => each.key !== speaker.key && isSameName(each.name, name)) ??
    wrap.participants.find((each) => hasName(each, name) && !isOf(speaker, each));
  const known =
    target || speaker.personId
      ? undefined
      : people.find(
          ({ confirmedByUser, names }) => confirmedByUser && names.some((each) => isSameName(each, name)),
        );
  return { speaker, target, name, personId: target?.personId ?? known?.id ?? speaker.personId };
}

function renamedLine(segment: MeetSegment, { speaker, target, name, personId }: Change): MeetSegment {
  if (speakerKey(segment) === speaker.key) {
    const speakerConfidence = Math.max(segment.speakerConfidence, NAMED_CONFIDENCE);
    return { ...segment, speaker: name, personId, speakerConfidence };
  }
  const isTargets = target && isOf(target, { name: segment.speaker, personId: segment.personId });
  // One person has one name and one id, or they would still be listed as two.
  const follows = isTargets && (segment.speaker !== name || segment.personId !== personId);
  return follows ? { ...segment, speaker: name, personId } : segment;
}

function renamedParticipants(
  participants: readonly RosterPerson[],
  { speaker, target, name, personId }: Change,
): RosterPerson[] {
  const merged = target !== undefined;
  const renamed = (entry: RosterPerson): RosterPerson => ({
    ...entry,
    name,
    personId: entry.personId ?? personId,
    aliases: withAlias(entry.aliases, merged ? speaker.name : entry.name),
  });
  const others = merged ? participants.filter((entry) => !isOf(speaker, entry)) : participants;
  const isMeant = (entry: RosterPerson) => (merged ? hasName(entry, name) : isOf(speaker, entry));
  const first = others.findIndex(isMeant);
  if (first >= 0)
    return others.map((entry, at) => (at === first || (!merged && isMeant(entry)) ? renamed(entry) : entry));
  const was = isSpeakerLabel(speaker.name) ? '' : `, was "${speaker.name}"`;
  return [
    ...others,
    {
      personId,
      name,
      role: null,
      source: 'new',
      note: `named by you${was}`,
      confidence: NAMED_CONFIDENCE,
      aliases: withAlias([], speaker.name),
    },
  ];
}

function renamedTask(task: WrapTask, wrap: Wrap, { speaker, target, name, personId }: Change): WrapTask {
  const isOwn = task.ownerPersonId
    ? task.ownerPersonId === speaker.personId
    : isSameName(task.ownerName, speaker.name);
  const isTargets = target && isSameName(task.ownerName, target.name) && task.ownerName !== name;
  const title = relabel(task.title, speaker.name, name);
  if (!isOwn && !isTargets) return { ...task, title };
  const self = wrap.participants.find(({ source }) => source === 'mic');
  const mine = (personId !== null && personId === self?.personId) || task.mine;
  return {
    ...task,
    title,
    ownerName: name,
    ownerPersonId: personId,
    mine,
    risk: mine ? 'private' : task.risk,
  };
}

export function renameSpeaker(
  wrap: Wrap,
  key: string,
  newName: string,
  { people }: { people: readonly Person[] },
): Renaming {
  const unchanged = { wrap, changed: 0, merged: false };
  const name = tidySpeakerName(newName);
  if (!name) return { ...unchanged, refused: said('a speaker needs a name') };
  const speaker = speakersIn(wrap).find((each) => each.key === key);
  if (!speaker) return { ...unchanged, refused: said('that speaker is not in this meeting') };
  if (name === speaker.name) return { ...unchanged, refused: null };

  const change = plan(wrap, speaker, name, people);
  const segments = wrap.segments.map((segment) => renamedLine(segment, change));
  const { recap, decisions, openQuestions, summary } = wrap;
  const renamedIn = (text: string) => relabel(text, speaker.name, name);
  const nameFor = (who: string | null) => (who !== null && isSameName(who, speaker.name) ? name : who);
  const asked = `Who was ${speaker.name}?`;
  const renamed: Wrap = {
    ...wrap,
    segments,
    participants: renamedParticipants(wrap.participants, change),
    tasks: wrap.tasks.map((task) => renamedTask(task, wrap, change)),
    questions: wrap.questions.map((question) =>
      question.answer === null && fillPlaceholders(question.text).startsWith(asked)
        ? { ...question, answer: name }
        : question,
    ),
    recap: recap && { ...recap, subject: renamedIn(recap.subject), body: renamedIn(recap.body) },
    ...(summary && {
      summary: {
        ...summary,
        markdown: renamedIn(summary.markdown),
        ...(summary.english !== undefined && { english: renamedIn(summary.english) }),
      },
    }),
    ...(decisions && {
      decisions: decisions.map((each) => ({
        ...each,
        text: renamedIn(each.text),
        by: nameFor(each.by),
      })),
    }),
    ...(openQuestions && {
      openQuestions: openQuestions.map((each) => ({
        ...each,
        text: renamedIn(each.text),
        askedBy: nameFor(each.askedBy),
      })),
    }),
  };
  return {
    wrap: wrap.followUps ? { ...renamed, followUps: draftAnew(renamed, people, channelsNow()) } : renamed,
    changed: segments.filter((segment, at) => segment !== wrap.segments[at]).length,
    merged: change.target !== undefined,
    refused: null,
  };
}
