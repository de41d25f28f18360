// This computer's part of an export. Only what the tables name is copied.
import { existsSync, statSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import path from 'node:path';
import { serialiseSkill } from '../../../../shared/agent/skills/markdown.ts';
import type { UserSkill } from '../../../../shared/agent/skills/user-skill.ts';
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
import { listFiles } from '../../archive/zip.ts';
import { LOCAL_API_FOLDER, SERVER_ENV_FILE } from '../local-api/files.ts';
import { stageCopy, stageFile, stageJson } from './staging.ts';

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
  'skills',
  'outbox',
  'fileindex',
  'graph',
  'credentials.json',
  'github.bin',
  'mcp-connectors.sealed',
  'mcp-cards',
  'mcp-logos.json',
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

function transcriptsForExport(transcripts: readonly TranscriptEntry[]) {
  return transcripts.map((entry) => ({
    id: entry.id,
    at: entry.timestamp,
    text: entry.correctedText,
    heard: entry.rawText,
    words: entry.wordCount,
    app: entry.appContext,
    ...(entry.tag && { tag: entry.tag }),
  }));
}

function agentRequestsForExport(runs: unknown): { at: string; request: string }[] {
  return asList(runs)
    .map(asRecord)
    .map(({ startedAt, task }) => ({ at: asString(startedAt), request: asTrimmed(task) }))
    .filter(({ request }) => request)
    .toSorted((first, second) => Number(first.at > second.at) - Number(first.at < second.at));
}

async function readAgentRuns(dataFolder: string): Promise<unknown> {
  const text = await readFile(path.join(dataFolder, 'agent.json'), 'utf8').catch(() => '');
  return asRecord(parseJson(text)).runs;
}

function filesToCopy(dataFolder: string): { from: string; to: string }[] {
  const inFolders = EXPORTED_FOLDERS.flatMap(({ from, to, only }) => {
    const folder = path.join(dataFolder, from);
    if (!statSync(folder, { throwIfNoEntry: false })?.isDirectory()) return [];
    return listFiles(folder)
      .filter((name) => !only || only.test(name))
      .map((name) => ({ from: `${from}/${name}`, to: `${to}/${name}` }));
  });
  return [...EXPORTED_FILES.filter(({ from }) => existsSync(path.join(dataFolder, from))), ...inFolders];
}

/** Gives the number of files written or copied. */
export async function writeLocalExport(
  dataFolder: string,
  staging: string,
  { data, settings, memory, askChats = [], skills = [], readWrap }: LocalExportInputs,
): Promise<number> {
  const documents = Object.entries({
    'dictations.json': transcriptsForExport(data.transcripts ?? []),
    'dictionary.json': { terms: data.dictionary ?? [], entries: data.lexicon ?? [] },
    'snippets.json': data.snippets ?? [],
    'voice-shortcuts.json': { commands: data.voiceShortcuts ?? [], routines: data.agentRoutines ?? [] },
    'settings.json': settingsForExport(settings),
    'agent-requests.json': agentRequestsForExport(await readAgentRuns(dataFolder)),
    ...(memory != null && { 'memory/memory.json': memory }),
    ...(askChats.length > 0 && { 'ask/conversations.json': askChats }),
  });
  for (const [name, value] of documents) await stageJson(staging, name, value);
  // Their own files are sealed. As Markdown they can be read, and imported again.
  for (const skill of skills) await stageFile(staging, `skills/${skill.id}.md`, serialiseSkill(skill));

  const copies = filesToCopy(dataFolder);
  for (const { from, to } of copies) {
    const wrap = path.dirname(from) === WRAPS && readWrap?.(path.parse(from).name);
    await (wrap ? stageJson(staging, to, wrap) : stageCopy(staging, to, path.join(dataFolder, from)));
  }
  return documents.length + skills.length + copies.length;
}
