// Where a generated video's project lies, and reading and writing its two records.
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { asList, isFiniteNumber, isRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import type { FormatId } from '../../../../shared/video/formats.ts';
import { isSaid } from '../../../../shared/language/said.ts';
import type { FootageMusic } from '../../../../shared/video/footage/edl.ts';
import { isVideoId, type VideoJobStatus, type VideoProject } from '../../../../shared/video/project.ts';
import type { VoiceClip } from '../../../../shared/video/timeline.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';
import { readStoredJson, writeStoredJson } from '../../../core/store/stored-json.ts';

/** A recorded line, with the words that it speaks. */
interface SpokenLine extends VoiceClip {
  text: string;
  /** How much faster than usual it is read, for a length that was asked for. */
  pace?: number;
}

/** By the id of the scene. */
export type SpokenLines = Readonly<Record<string, SpokenLine>>;

/** What `state.json` holds. */
export interface SavedState {
  version: number;
  /** The version that was exported last. */
  exportedVersion: number | null;
  filePath: string | null;
  /** The shape of that file. */
  fileFormat?: FormatId;
  /** How many exports have succeeded. */
  fileVersion: number;
  exportedAt: number | null;
  status: VideoJobStatus;
  runId?: string;
  voClips?: SpokenLines;
  music?: FootageMusic;
  /** What it had before, which the user may want again. */
  earlierMusic?: FootageMusic[];
  /** How large its file may be, in megabytes. */
  maxMb?: number;
}

function videosRoot(): string {
  return dataPath('videos');
}

export function projectDir(id: string): string {
  const isId: boolean = isVideoId(id);
  if (!isId) throw new Error(`not a video id: ${id}`);
  return join(videosRoot(), id);
}

const projectFile = (folder: string) => join(folder, 'project.json');
const stateFile = (folder: string) => join(folder, 'state.json');

function isProject(value: unknown): value is VideoProject {
  if (!isRecord(value)) return false;
  const { storyboard, facts, assets, createdAt } = value;
  return (
    isRecord(storyboard) &&
    isRecord(storyboard.meta) &&
    isRecord(storyboard.style) &&
    Array.isArray(storyboard.scenes) &&
    Array.isArray(facts) &&
    Array.isArray(assets) &&
    isFiniteNumber(createdAt)
  );
}

function isSpokenLines(value: unknown): value is SpokenLines {
  const isLine = (line: unknown) =>
    isRecord(line) &&
    typeof line.path === 'string' &&
    typeof line.text === 'string' &&
    isFiniteNumber(line.durSec);
  return isRecord(value) && Object.values(value).every(isLine);
}

const isMusic = (value: unknown) =>
  isRecord(value) && typeof value.path === 'string' && isFiniteNumber(value.gainDb);

function isSavedState(value: unknown): value is SavedState {
  if (!isRecord(value)) return false;
  const { version, fileVersion, status, voClips = {}, music, earlierMusic = [] } = value;
  const isWhole = [version, fileVersion].every(isFiniteNumber) && isStatus(status) && isSpokenLines(voClips);
  const songs = [...(music === undefined ? [] : [music]), ...asList(earlierMusic)];
  return isWhole && songs.every(isMusic);
}

function isStatus(value: unknown): value is UnknownRecord & VideoJobStatus {
  return (
    isRecord(value) &&
    typeof value.state === 'string' &&
    (typeof value.message === 'string' || isSaid(value.message)) &&
    isFiniteNumber(value.progress)
  );
}

export function readProject(id: string): VideoProject | undefined {
  const dir = projectDir(id);
  const project = readStoredJson(projectFile(dir), isProject);
  return project && { ...project, id, dir };
}

export function readState(id: string): SavedState | undefined {
  return readStoredJson(stateFile(projectDir(id)), isSavedState);
}

export function saveProject(project: VideoProject): void {
  writeStoredJson(projectFile(projectDir(project.id)), project, { indent: 2 });
}

export function saveState(id: string, state: SavedState): void {
  writeStoredJson(stateFile(projectDir(id)), state, { indent: 2, hasNoCopy: true });
}

/** The stored project whose folder changed last. One whose planning never ended has nothing to work on. */
export function newestStoredId(): string | null {
  const stored = orElse(() => readdirSync(videosRoot()), [])
    .filter((name) => isVideoId(name) && statOrNull(projectFile(projectDir(name))))
    .map((id) => ({ id, at: statOrNull(projectDir(id))?.mtimeMs ?? 0 }));
  return stored.sort((one, other) => other.at - one.at)[0]?.id ?? null;
}

export function isStored(id: string): boolean {
  return statOrNull(projectDir(id)) !== null;
}
