// Writes a skill from a run that was proved done, did real work and has something to teach.
import type { RunRecord } from '../../../../shared/agent/run-record.ts';
import type { RunStep } from '../../../../shared/agent/run.ts';
import type { RecipeFix } from '../../../../shared/agent/skills/recipe.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { collapseSpaces, splitWords, upperFirst } from '../../../../shared/text/strings.ts';
import { tokenise } from '../../../agent/memory/facts/policy.ts';
import { wasStopped } from '../../../agent/reasoning/outcome/outcome.ts';
import { researchQuery } from '../../../agent/reasoning/research/how-to.ts';
import { tagsOfTask } from '../tags/task-tags.ts';
import { fixesFromSteps, isCutOff } from './problems.ts';
import { keepable, shareable } from './shareable.ts';

const MIN_SKILL_STEPS = 3;
const MAX_STEPS = 14;
const MAX_FIXES = 6;
const MIN_TASK_WORDS = 2;
const TITLE_WORDS = 7;
const LIMITS = { title: 90, task: 300, step: 160, fix: 200 };
const DATE_CHARS = 10;

const PLACEHOLDER = String.raw`\[(?:email|number|token|secret)\]`;
const FOR_PLACEHOLDER = new RegExp(` for ${PLACEHOLDER}`, 'gi');
const ANY_PLACEHOLDER = new RegExp(PLACEHOLDER, 'gi');

export interface SkillDraft {
  title: string;
  /** The run's task, without anything personal. */
  task: string;
  steps: string[];
  fixes: RecipeFix[];
  runId: string;
  at: string;
}

/** What was done, without confirmations and secrets. */
export function toldSteps(steps: readonly RunStep[]): string[] {
  return steps
    .filter((step) => step.ok && step.tool !== 'confirm' && !isCutOff(step))
    .map(({ summary }) => keepable(summary, LIMITS.step))
    .filter(Boolean)
    .slice(0, MAX_STEPS);
}

/** What comes behind says when, for whom or why, and nothing of the job. */
const FIRST_CLAUSE =
  /^.*?(?=[.,;:!?؟،\n]|\s(?:and|then|so|because|that|which|who|when|before|after|اللي|عشان|علشان|وبعدين)\s|$)/i;
/** "To Omar Nabil", "Sara's", but not "in Excel". */
const SOMEBODY =
  /(?<=\s)(?:(?:to|for|from|by|with)\s+(\p{Lu}[\p{L}’'-]+)(?:\s+\p{Lu}[\p{L}’'-]+)*|(\p{Lu}\p{L}+)['’]s)(?!\p{L})/gu;
const LOOSE_END = /(?:\s+(?:a|an|the|my|to|for|from|by|with|in|on|of|as|at|into))+$/i;

function withoutPeople(text: string): string {
  return text.replace(SOMEBODY, (found, name?: string) => (tagsOfTask(name ?? '').length > 0 ? found : ''));
}

/** Short, and without the names of the people for whom it was done this time. */
function skillTitle(task: string): string {
  const query = researchQuery(shareable(task, LIMITS.task))
    .replace(/^how to /i, '')
    .replace(FOR_PLACEHOLDER, '')
    .replace(ANY_PLACEHOLDER, '');
  const [clause = ''] = FIRST_CLAUSE.exec(collapseSpaces(query)) ?? [];
  const words = splitWords(withoutPeople(clause)).slice(0, TITLE_WORDS).join(' ');
  return cutText(upperFirst(words.replace(LOOSE_END, '')), LIMITS.title) || 'Learned procedure';
}

/** Something failed, or cannot be told: what is left is a detour or has a gap, and is no procedure. */
function isNoProcedure(steps: readonly RunStep[]): boolean {
  return steps.some((step) => step.tool !== 'confirm' && (!step.ok || isCutOff(step)));
}

/** `covered`: something tells already how this is done. Such a run must have got past a problem. */
export function draftSkill(
  run: Pick<RunRecord, 'id' | 'task' | 'outcome' | 'result' | 'steps' | 'changed'>,
  { covered, conclusions }: { covered: boolean; conclusions: readonly RecipeFix[] },
  now = new Date(),
): SkillDraft | null {
  // What only answers a question is looked up anew, as the answer may be another.
  if (run.outcome !== 'done' || wasStopped(run.result) || !run.changed) return null;
  const learned = conclusions.map(({ problem, fix, tool }) => ({
    problem,
    fix: keepable(fix, LIMITS.fix),
    tool,
  }));
  const fixes = [...fixesFromSteps(run.steps), ...learned].slice(0, MAX_FIXES);
  if ((covered || isNoProcedure(run.steps)) && fixes.length === 0) return null;
  const task = shareable(run.task, LIMITS.task);
  const steps = toldSteps(run.steps);
  if (tokenise(task).length < MIN_TASK_WORDS || steps.length < MIN_SKILL_STEPS) return null;
  return {
    title: skillTitle(run.task),
    task,
    steps: [...new Set(steps)],
    fixes,
    runId: run.id,
    at: now.toISOString(),
  };
}

export function skillBody({ steps, fixes, at }: SkillDraft, version: number): string {
  return [
    `Learned from a run that was checked and done (version ${version}, ${at.slice(0, DATE_CHARS)}). Pages change: check the screen before each step.`,
    '',
    ...steps.map((step, index) => `${index + 1}. ${step}`),
    ...(fixes.length > 0
      ? ['', 'Problems hit and what fixed them:', ...fixes.map(({ problem, fix }) => `- ${problem} → ${fix}`)]
      : []),
  ].join('\n');
}
