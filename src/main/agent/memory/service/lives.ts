// The user's lives as the running program knows them: which one each run works in, and what the user says of them.
import { answerOr } from '../../../../shared/basics/attempt.ts';
import { setKeepingLast } from '../../../../shared/basics/bounded-map.ts';
import type { LifeView } from '../../../../shared/memory/fact-view.ts';
import { memoryDir } from '../folder.ts';
import { assignSection, pinContext, readContextFile, writeContextFile } from '../lives/contexts-file.ts';
import {
  chooseContext,
  lifeMap,
  rememberChoice,
  resolveLife,
  type ContextChoice,
  type LastLife,
  type LifeContext,
} from '../lives/life-context.ts';
import {
  addVenture as addToFile,
  findVentures,
  PERSONAL_ID,
  readVentureFile,
  SHARED_ID,
  type Venture,
} from '../lives/ventures.ts';
import { loadIndex } from '../sections/files.ts';
import type { MemoryIndex } from '../sections/index-entries.ts';

const MAX_RUN_CONTEXTS = 50;

const runChoices = new Map<string, ContextChoice>();
let lastLife: LastLife | null = null;

/** Chooses for a search, and leaves no trace. */
export function lifeForQuery(index: MemoryIndex, query: string): ContextChoice {
  const dir = memoryDir();
  return chooseContext(index, { task: query, last: lastLife }, readVentureFile(dir), readContextFile(dir));
}

/** Chooses for a run, which stays in that life to its end. */
export function decideContext(index: MemoryIndex, task: string, runId?: string): ContextChoice {
  const choice = lifeForQuery(index, task);
  if (choice.id !== null) lastLife = { id: choice.id, at: Date.now() };
  if (runId) setKeepingLast(runChoices, runId, choice, MAX_RUN_CONTEXTS + 1);
  return choice;
}

/** The name of the life that a run works in. */
export function runContextName(runId: string): string | null {
  const choice = runChoices.get(runId);
  return choice?.id === PERSONAL_ID ? 'Personal' : (choice?.venture?.name ?? null);
}

function currentVentures(): Venture[] {
  const dir = memoryDir();
  return findVentures(loadIndex(dir), readVentureFile(dir));
}

export function lifeContexts(): LifeContext[] {
  const dir = memoryDir();
  return lifeMap(loadIndex(dir), readVentureFile(dir), readContextFile(dir));
}

export function lifeViews(): LifeView[] {
  return lifeContexts().map(({ id, name, sections }) => ({ id, name, sections: sections.length }));
}

/** What the user's businesses are called. */
export function ventureNames(): string[] {
  return answerOr(() => currentVentures().flatMap(({ name, aliases }) => [name, ...aliases]), []);
}

/** The life's own name, or null when the given one names none. */
export function pinLife(name: string, minutes?: number): string | null {
  const ventures = currentVentures();
  const id = resolveLife(name, ventures);
  if (id === null) return null;
  const now = Date.now();
  const dir = memoryDir();
  writeContextFile(dir, pinContext(readContextFile(dir), id, now, minutes));
  lastLife = { id, at: now };
  return id === PERSONAL_ID ? 'Personal' : (ventures.find((venture) => venture.id === id)?.name ?? name);
}

/** "shared", or no life, gives a section back to whom it belongs to by what it holds. False for an unknown life. */
export function moveSectionToLife(section: string, life: string): boolean {
  const isShared = life === '' || life === SHARED_ID;
  const id = isShared ? null : resolveLife(life, currentVentures());
  if (!isShared && id === null) return false;
  const dir = memoryDir();
  writeContextFile(dir, assignSection(readContextFile(dir), section, id));
  return true;
}

export function addVenture(name: string, aliases?: readonly string[], domains?: readonly string[]): void {
  addToFile(memoryDir(), name, aliases, domains);
}

/** Files what runs saved under the life that each of them was about. */
export function fileUnderRuns(
  savedByRun: ReadonlyMap<string, { section: string | null; text: string }[]>,
): void {
  const dir = memoryDir();
  const known = [...savedByRun].flatMap(([runId, saved]) => {
    const choice = runChoices.get(runId);
    return choice && choice.id !== null ? [{ choice, saved }] : [];
  });
  if (known.length === 0) return;
  const ventures = currentVentures();
  let file = readContextFile(dir);
  for (const { choice, saved } of known) file = rememberChoice(file, choice, saved, ventures);
  writeContextFile(dir, file);
}
