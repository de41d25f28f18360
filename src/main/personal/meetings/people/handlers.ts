// What the pages ask of the people that the user has met.
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { asString } from '../../../../shared/basics/records.ts';
import type { PeopleEntry, PersonDossier } from '../../../../shared/meetings/people.ts';
import type { Note } from '../../../../shared/notes/note.ts';
import { memoryDir } from '../../../agent/memory/folder.ts';
import { recallSections, sectionForPrompt } from '../../../agent/memory/sections/recall.ts';
import { handle } from '../../../core/bridge/handle.ts';
import { logger } from '../../../core/log/logger.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { listNotes } from '../../notes/store/notes.ts';
import { wrapFor } from '../session/open-wrap.ts';
import { listMeetings } from '../store/meetings.ts';
import { listPeople } from '../store/people.ts';
import { personDossier } from './dossier.ts';
import { listPeopleEntries, type PeopleSources } from './people-list.ts';

const log = logger('meet');

const MEMORY = { maxSections: 8, budgetTokens: 900 };

function readNotes(): readonly Note[] {
  try {
    return listNotes();
  } catch (error) {
    log.error('notes could not be read — showing people from meetings alone:', error);
    return [];
  }
}

/** Single facts, without the headings they stand under. */
function factsAbout(query: string): string[] {
  const { sections } = recallSections(memoryDir(), query, MEMORY);
  return sections
    .flatMap((section) => sectionForPrompt(section).split('\n').slice(1))
    .map((line) => line.replace(/^\s*[-*]\s+/, '').trim())
    .filter(Boolean);
}

function sources(): PeopleSources {
  return {
    people: listPeople,
    meetings: listMeetings,
    wrap: wrapFor,
    notes: () =>
      readNotes().map((note) => ({
        ...note,
        createdAt: new Date(note.createdAt).toISOString(),
        archived: note.archived === true,
      })),
    memory: factsAbout,
    selfName: getSettings().meet.selfName ?? '',
  };
}

function peopleList(): PeopleEntry[] {
  try {
    return listPeopleEntries(sources());
  } catch (error) {
    log.error('the people list could not be built:', error);
    return [];
  }
}

async function person(key: string): Promise<PersonDossier | null> {
  try {
    return await personDossier(key, sources());
  } catch (error) {
    log.error('a person page could not be built:', error);
    return null;
  }
}

export function handlePeople(): Unsubscribe[] {
  return [handle('meet:people-list', peopleList), handle('meet:person', (key) => person(asString(key)))];
}
