// This computer's part of an export. Only what the tables name is copied.
import { existsSync, statSync } from 'node:fs';
import path from 'node:path';
import { serialiseSkill } from '../../../../shared/agent/skills/markdown.ts';
import type { UserSkill } from '../../../../shared/agent/skills/user-skill.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import {
  asList,
  asRecord,
  asString,
  asTrimmed,
  isRecord,
  parseJson,
} from '../../../../shared/basics/records.ts';
import type { AppData } from '../../../../shared/data/app-data.ts';
import type { TranscriptEntry } from '../../../../shared/data/transcript.ts';
import { said, type Said } from '../../../../shared/language/said.ts';
import { listFiles } from '../../archive/zip.ts';
import { LOCAL_API_FOLDER, SERVER_ENV_FILE } from '../local-api/files.ts';
import { logger } from '../../log/logger.ts';
import { readWholeInTime } from '../../store/atomic-file.ts';
import { waitingHistory } from '../../store/data/waiting-history.ts';
import { withoutCopies } from '../../store/second-copy.ts';
import { archiveForExport, type ExportedDictation, type ExportedRequest } from '../slots.ts';
import { stageCopy, stageFile, stageJson, stageList } from './staging.ts';

const log = logger('account');

const EXPORTED_FILES = [
  { from: 'notes.json', to: 'notes.json' },
  { from: 'reminders.json', to: 'reminders.json' },
  { from: 'quillet-snippets.json', to: 'code-snippets.json' },
  { from: 'library.json', to: 'books.json' },
  { from: 'persona.json', to: 'memory/persona.json' },
  { from: 'writing-voice.json', to: 'memory/writing-voice.json' },
  { from: 'songs.json', to: 'songs.json' },
  { from: 'meet.json', to: 'meetings/meetings.json' },
];

const WRAPS = 'meet';

const EXPORTED_FOLDERS: readonly { from: string; to: string; only?: RegExp }[] = [
  { from: WRAPS, to: 'meetings/notes' },
  { from: 'meet-audio', to: 'meetings/audio' },
  { from: 'pending-dictation', to: 'audio/pending-dictation' },
  { from: 'voice-notes', to: 'audio/agent-requests' },
  { from: 'videos', to: 'videos' },
  { from: 'footage', to: 'footage' },
  { from: 'sound', to: 'sound', only: /^(?:roots|services|taste)\.json$/ },
  { from: 'memory', to: 'memory', only: /^[^/]*\.md$/i },
  { from: 'memory/imports', to: 'memory/imports' },
];

/** Secrets, logs and the agent's working state. A test holds the tables above to this list. */
export const NEVER_EXPORTED = [
  'agent-runs',
  'agent-logs',
  'agent.json',
  'jobs',
  'terminals',
  'codeupdates.json',
  'chats.json',
  'ask-chats',
  'learned.json',
  'song-library.json',
  'unfinished-files.sealed',
  'history-waiting.json',
  'skills',
  'outbox',
  'fileindex',
  'graph',
  'credentials.json',
  'github.bin',
  'mcp-connectors.sealed',
  'mcp-cards',
  'mcp-logos.json',
  'allowed-apps.json',
  'device.json',
  'browser-bridge-token',
  'browser-pairings.json',
  'background-browser',
  'saved-logins.json',
  'claude-access.json',
  'away.json',
  'org-invites-shown.json',
  'update-state.json',
  'last-run.json',
  'compiled',
  'dorvane-changes.jsonl',
  'dorvane.log',
  'dorvane.log.1',
  SERVER_ENV_FILE,
  LOCAL_API_FOLDER,
];

const SECRET_KEY = /api_?key$|token|secret|password|credential|cookie/i;

export interface LocalExportInputs {
  data: Partial<AppData>;
  settings: unknown;
  memory?: unknown;
  work?: unknown;
  askChats?: unknown[];
  skills?: readonly UserSkill[];
  /** Opens the sealed file of a meeting, whose key never leaves this computer. */
  readWrap?: (meetingId: string) => unknown;
}

/** A copy without secrets at any depth. MCP servers go whole: their arguments and headers may hold keys. */
export function settingsForExport(settings: unknown): unknown {
  if (Array.isArray(settings)) return settings.map(settingsForExport);
  if (!isRecord(settings)) return settings;
  return Object.fromEntries(
    Object.entries(settings)
      .filter(([key]) => key !== 'mcpServers' && !SECRET_KEY.test(key))
      .map(([key, value]) => [key, settingsForExport(value)]),
  );
}

function dictationForExport(entry: TranscriptEntry): ExportedDictation {
  return {
    id: entry.id,
    at: entry.timestamp,
    text: entry.correctedText,
    heard: entry.rawText,
    words: entry.wordCount,
    app: entry.appContext,
    ...(entry.tag && { tag: entry.tag }),
  };
}

async function recentRequests(dataFolder: string): Promise<ExportedRequest[]> {
  const text = await readWholeInTime(path.join(dataFolder, 'agent.json'));
  return asList(asRecord(parseJson(text?.toString() ?? '')).runs)
    .map(asRecord)
    .map(({ id, startedAt, task }) => ({
      id: asString(id),
      at: asString(startedAt),
      request: asTrimmed(task),
    }));
}

/** What a store holds, and then what only the archive still has. */
async function* withOlder<Item extends { id: string }>(
  recent: readonly Item[],
  archived: AsyncIterable<Item[]> | undefined,
  onFailure: (error: unknown) => void,
): AsyncGenerator<Item[]> {
  yield [...recent];
  const known = new Set(recent.map(({ id }) => id));
  try {
    for await (const stretch of archived ?? []) yield stretch.filter(({ id }) => !known.has(id));
  } catch (error) {
    onFailure(error);
  }
}

/** In the order in which they were made. */
async function requestsForExport(requests: AsyncIterable<ExportedRequest[]>) {
  const all = (await Array.fromAsync(requests)).flat().filter(({ request }) => request);
  return all
    .toSorted((first, second) => Number(first.at > second.at) - Number(first.at < second.at))
    .map(({ at, request }) => ({ at, request }));
}

function filesToCopy(dataFolder: string): { from: string; to: string }[] {
  const inFolders = EXPORTED_FOLDERS.flatMap(({ from, to, only }) => {
    const folder = path.join(dataFolder, from);
    if (!statSync(folder, { throwIfNoEntry: false })?.isDirectory()) return [];
    return withoutCopies(listFiles(folder))
      .filter((name) => !only || only.test(name))
      .map((name) => ({ from: `${from}/${name}`, to: `${to}/${name}` }));
  });
  return [...EXPORTED_FILES.filter(({ from }) => existsSync(path.join(dataFolder, from))), ...inFolders];
}

/** Gives a sentence on what could not be included, if anything. */
export async function writeLocalExport(
  dataFolder: string,
  staging: string,
  { data, settings, memory, work, askChats = [], skills = [], readWrap }: LocalExportInputs,
): Promise<Said | undefined> {
  const archive = archiveForExport.current;
  let note: Said | undefined;
  function onFailure(error: unknown): void {
    log.warn('the older dictations and requests could not be read:', errorMessage(error));
    note = said('Your older dictations and requests could not be read, and are not included.');
  }
  const dictations = [...(data.transcripts ?? []), ...waitingHistory()].map(dictationForExport);
  await stageList(staging, 'dictations.json', withOlder(dictations, archive?.dictations(), onFailure));
  const requests = withOlder(await recentRequests(dataFolder), archive?.requests(), onFailure);
  const documents = Object.entries({
    'dictionary.json': { terms: data.dictionary ?? [], entries: data.lexicon ?? [] },
    'snippets.json': data.snippets ?? [],
    'voice-shortcuts.json': { commands: data.voiceShortcuts ?? [], routines: data.agentRoutines ?? [] },
    'settings.json': settingsForExport(settings),
    'agent-requests.json': await requestsForExport(requests),
    ...(work != null && { 'jobs.json': work }),
    ...(memory != null && { 'memory/memory.json': memory }),
    ...(askChats.length > 0 && { 'ask/conversations.json': askChats }),
  });
  for (const [name, value] of documents) await stageJson(staging, name, value);
  // Their own files are sealed. As Markdown they can be read, and imported again.
  for (const skill of skills) await stageFile(staging, `skills/${skill.id}.md`, serialiseSkill(skill));

  for (const { from, to } of filesToCopy(dataFolder)) {
    const wrap = path.dirname(from) === WRAPS && readWrap?.(path.parse(from).name);
    await (wrap ? stageJson(staging, to, wrap) : stageCopy(staging, to, path.join(dataFolder, from)));
  }
  return note;
}
