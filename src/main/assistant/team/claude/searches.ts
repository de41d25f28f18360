// What an outside assistant is told of the user's dictations, notes, memory and tasks: the pieces that fit, never all.
import type { RunRow } from '../../../../shared/agent/run-row.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { DAY_SHAPE } from '../../../../shared/basics/time.ts';
import type { TranscriptEntry } from '../../../../shared/data/transcript.ts';
import { isSameName, nameKey } from '../../../../shared/language/names.ts';
import { searchForm } from '../../../../shared/language/search.ts';
import type { Note } from '../../../../shared/notes/note.ts';
import type { JobAnswer } from '../../../../shared/team/claude-tools.ts';
import { PERSONAL_NAMES } from '../../../agent/memory/lives/life-context.ts';
import { pacer } from '../../../core/process/pacer.ts';
import { cap, oneLine, queryOf, snippetAround, textArgument, wholeNumber, wholeText } from './find-text.ts';

const MAX_RESULTS = 20;
const RESULTS = { usual: 10, least: 1, most: MAX_RESULTS };
const MAX_OFFSET = 10_000;
const ID_CHARS = 100;
export const LIFE_CHARS = 80;

export const PERSONAL = 'Personal';
export const SHARED = 'Shared';

/** A remembered fact, and the part of the user's life that it belongs to. */
export interface FactOfLife {
  text: string;
  title: string;
  life: string;
}

export type TaskRow = Pick<RunRow, 'id' | 'task' | 'startedAt' | 'ok' | 'outcome' | 'startedBy'>;

export const refusal = (text: string): JobAnswer => ({ ok: false, text });
const found = (text: string, data: UnknownRecord): JobAnswer => ({ ok: true, text, data });

/** Gives way to the hotkeys and the windows while it goes through a long history. */
export async function searchDictations(
  dictations: readonly TranscriptEntry[],
  args: UnknownRecord,
): Promise<JobAnswer> {
  const wanted = queryOf(args);
  if (wanted.words.length === 0) return refusal('Say what to look for.');
  const day = textArgument(args, 'since').slice(0, 10);
  const since = DAY_SHAPE.test(day) ? day : '';
  const pause = pacer();
  const matches: TranscriptEntry[] = [];
  for (const entry of dictations.slice()) {
    const { correctedText, appContext, timestamp } = entry;
    if (
      correctedText &&
      timestamp.slice(0, 10) >= since &&
      wanted.isIn(searchForm(`${correctedText} ${appContext}`))
    )
      matches.push(entry);
    await pause();
  }
  const hits = matches
    .sort((first, second) => (first.timestamp < second.timestamp ? 1 : -1))
    .slice(0, wholeNumber(args, 'limit', RESULTS))
    .map(({ id, timestamp, appContext, correctedText }) => ({
      id,
      at: timestamp,
      app: appContext || null,
      snippet: snippetAround(correctedText, wanted),
    }));
  if (hits.length === 0) return found('No dictations match.', { dictations: [] });
  const paragraphs = hits.map(({ at, app, snippet }) => `[${at}${app ? ` · ${app}` : ''}] ${snippet}`);
  return found(cap(paragraphs.join('\n\n')), { dictations: hits });
}

export function listNotes(notes: readonly Note[], args: UnknownRecord): JobAnswer {
  const wanted = queryOf(args);
  const offset = wholeNumber(args, 'offset', { usual: 0, least: 0, most: MAX_OFFSET });
  const candidates = notes
    .filter(
      ({ archived, title, text, tags }) =>
        !archived && wanted.isIn(searchForm([title, text, ...tags].join(' '))),
    )
    .toSorted((first, second) => second.updatedAt - first.updatedAt);
  const page = candidates
    .slice(offset, offset + wholeNumber(args, 'limit', RESULTS))
    .map(({ id, title, text, updatedAt, tags }) => ({
      id,
      title: title || oneLine(text, 60),
      preview: oneLine(text, 160),
      updatedAt: new Date(updatedAt).toISOString(),
      tags,
    }));
  const next = offset + page.length;
  const nextOffset = page.length > 0 && next < candidates.length ? next : null;
  const lines = page.map(
    ({ id, title, preview, updatedAt }) => `${id} · ${title} (${updatedAt.slice(0, 10)})\n  ${preview}`,
  );
  if (nextOffset !== null) lines.push(`\nMore: call list_notes with offset ${nextOffset}.`);
  return found(cap(lines.join('\n')) || 'No notes match.', {
    notes: page,
    total: candidates.length,
    nextOffset,
  });
}

export function getNote(notes: readonly Note[], args: UnknownRecord): JobAnswer {
  const wanted = textArgument(args, 'id', ID_CHARS);
  const note = notes.find(({ id }) => id === wanted);
  if (!note) return refusal(`No note with id ${wanted}.`);
  const { id, title, text, updatedAt, tags } = note;
  return found(cap(`${title}\n\n${text}`), {
    id,
    title,
    text: wholeText(text),
    updatedAt: new Date(updatedAt).toISOString(),
    tags,
  });
}

/** The life's own name, or null for none that is known. */
export function matchLife(name: string, lives: readonly string[]): string | null {
  const key = nameKey(name);
  if (!key) return null;
  if (PERSONAL_NAMES.includes(key)) return PERSONAL;
  return lives.find((life) => isSameName(life, name)) ?? null;
}

export function searchMemoryFacts(
  facts: readonly FactOfLife[],
  lives: readonly string[],
  args: UnknownRecord,
): JobAnswer {
  const wanted = queryOf(args);
  if (wanted.words.length === 0)
    return refusal('Say what to look for. Dorvane does not hand over its whole memory.');
  const named = textArgument(args, 'life', LIFE_CHARS);
  const life = named ? matchLife(named, lives) : null;
  if (named && !life) {
    const known = [PERSONAL, ...lives.filter((name) => name !== PERSONAL)].join(', ');
    return refusal(`No part of the user's life is called "${named}". Known: ${known}.`);
  }
  const hits = facts
    .filter((fact) => !life || fact.life === life || fact.life === SHARED)
    .filter(({ title, text }) => wanted.isIn(searchForm(`${title} ${text}`)))
    .slice(0, wholeNumber(args, 'limit', RESULTS))
    .map((fact) => ({ text: oneLine(fact.text, 300), life: fact.life }));
  if (hits.length === 0) return found('Nothing remembered matches.', { facts: [] });
  return found(hits.map((fact) => `- (${fact.life}) ${fact.text}`).join('\n'), {
    facts: hits,
    ...(life && { life }),
  });
}

export function listRecentTasks(runs: readonly TaskRow[], args: UnknownRecord): JobAnswer {
  const tasks = runs
    .slice(0, wholeNumber(args, 'limit', { usual: 5, least: 1, most: 10 }))
    .map(({ id, task, startedAt, startedBy, outcome, ok }) => ({
      id,
      task: oneLine(task, 120),
      at: startedAt,
      from: startedBy ?? null,
      outcome: outcome ?? (ok ? 'done' : 'unfinished'),
    }));
  const text = tasks.map(({ at, task, outcome }) => `[${at}] ${task} — ${outcome}`).join('\n');
  return found(text || 'No tasks yet.', { tasks });
}
