// The file of what runs have taught: fixes for problems, and which of the user's skills were written by the program.
import {
  asCount,
  asList,
  asString,
  isRecord,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { KeptState } from '../../../core/store/kept-state.ts';

export interface Conclusion {
  id: string;
  problem: string;
  /** Empty: it holds for any tool. The same goes for `app`. */
  tool: string;
  app: string;
  fix: string;
  query?: string;
  from: string;
  /** The run that found it, or found it again. */
  runId: string;
  at: string;
  uses: number;
  /** Uses after which the run was not proved done. */
  misses: number;
  patchId?: string;
}

export interface MadeSkill {
  id: string;
  /** The job that it was learned for. */
  task: string;
  version: number;
  runId: string;
  at: string;
}

export interface Learned {
  version: 1;
  conclusions: Conclusion[];
  made: MadeSkill[];
  /** "p:" and a problem, or "t:" and a job. What the user removed is not learned again. */
  forgotten: string[];
}

function readConclusion(stored: UnknownRecord): Conclusion[] {
  const { query, patchId } = stored;
  const conclusion = {
    id: asString(stored.id),
    problem: asString(stored.problem),
    tool: asString(stored.tool),
    app: asString(stored.app),
    fix: asString(stored.fix),
    ...(typeof query === 'string' && { query }),
    from: asString(stored.from),
    runId: asString(stored.runId),
    at: asString(stored.at),
    uses: asCount(stored.uses),
    misses: asCount(stored.misses),
    ...(typeof patchId === 'string' && { patchId }),
  };
  return conclusion.id && conclusion.problem && conclusion.fix ? [conclusion] : [];
}

function readMade(stored: UnknownRecord): MadeSkill[] {
  const { id, task, runId, at } = stored;
  if (typeof id !== 'string' || typeof task !== 'string') return [];
  return [
    { id, task, version: Math.max(1, asCount(stored.version)), runId: asString(runId), at: asString(at) },
  ];
}

function readLearned(stored: unknown): Learned {
  const { conclusions, made, forgotten } = isRecord(stored) ? stored : {};
  return {
    version: 1,
    conclusions: asList(conclusions).filter(isRecord).flatMap(readConclusion),
    made: asList(made).filter(isRecord).flatMap(readMade),
    forgotten: asList(forgotten).filter((mark) => typeof mark === 'string'),
  };
}

const file = new KeptState('learned.json', readLearned);

export const learned = (): Learned => file.current;

export function changeLearned(changes: Partial<Omit<Learned, 'version'>>): void {
  if (!isIncognito()) file.note((state) => ({ ...state, ...changes }));
}

export const forgetLearnedFile = (): void => file.forget();

const MAX_MARKS = 300;

export function withMarks(marks: readonly string[], forgotten: readonly string[]): string[] {
  return [...new Set([...marks, ...forgotten])].slice(0, MAX_MARKS);
}
