// What each run looked up before it started, held until the run ends.
import type { RunRecord } from '../../../../shared/agent/run-record.ts';
import { setKeepingLast } from '../../../../shared/basics/bounded-map.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { learnFromResearch } from '../../../agent/loop/turn/stuck-research.ts';
import { unfamiliarApp } from '../../../agent/reasoning/research/unfamiliar-app.ts';

const QUERY_CHARS = 200;
export const HOW_TO_MAX = 900;
const RUNS_HELD = 50;

export interface Lesson {
  query: string;
  howTo: string;
  /** The process that was in front. */
  app?: string;
}

const lessons = new Map<string, Lesson>();

export function noteResearch(found: {
  runId: string;
  query: string;
  text: string;
  app: string;
  task: string;
}): void {
  const { runId, query, app, task } = found;
  const answer = found.text.trim();
  if (!runId || !answer) return;
  const unfamiliar = unfamiliarApp(task || query);
  if (unfamiliar)
    void learnFromResearch({ runId, task: task || query, app: unfamiliar, found: answer }).catch(() => {});
  const lesson = {
    ...lessons.get(runId),
    query: cutText(query, QUERY_CHARS),
    howTo: cutText(answer, HOW_TO_MAX),
    ...(app && { app }),
  };
  setKeepingLast(lessons, runId, lesson, RUNS_HELD);
}

export function takeLesson(runId: string): Lesson | null {
  const lesson = lessons.get(runId) ?? null;
  lessons.delete(runId);
  return lesson;
}

export function forgetLessons(): void {
  lessons.clear();
}

export function provedDone({ outcome }: Pick<RunRecord, 'outcome'>): boolean {
  return outcome === 'done';
}
