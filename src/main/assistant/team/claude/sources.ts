// What an outside assistant's jobs are answered from: the user's own records on this computer.
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import type { JobAnswer } from '../../../../shared/team/claude-tools.ts';
import { memoryDir } from '../../../agent/memory/folder.ts';
import { listAllFacts } from '../../../agent/memory/sections/overview.ts';
import { lifeContexts, moveSectionToLife } from '../../../agent/memory/service/lives.ts';
import { saveMemory } from '../../../agent/memory/service/save.ts';
import { listTasks, saveTask } from '../../../agent/store/routines.ts';
import { listRuns } from '../../../agent/store/runs.ts';
import { readData } from '../../../core/store/data/data-file.ts';
import { addNoteReturning, listNotes } from '../../../personal/notes/store/notes.ts';
import { taskFromArgs } from '../../../work/routines/from-args.ts';
import { type JobSources, rememberInput } from './answer-job.ts';
import { type FactOfLife, PERSONAL, refusal, SHARED } from './searches.ts';
import { accessSwitches, tasksAllowed } from './switches.ts';

function factsWithLife(): FactOfLife[] {
  const owners = new Map(
    lifeContexts().flatMap(({ name, sections }) => sections.map(({ id }) => [id, name] as const)),
  );
  return listAllFacts(memoryDir()).map(({ text, title, section }) => ({
    text,
    title,
    life: owners.get(section) ?? SHARED,
  }));
}

function rememberFromClaude(fact: string, life: string | null): JobAnswer {
  const [saved] = saveMemory([rememberInput(fact)]);
  if (!saved || saved.action === 'refused')
    return refusal(`Not remembered: ${saved?.reason ?? 'it could not be saved'}.`);
  if (saved.action === 'unchanged') return { ok: true, text: 'Dorvane already knew that.' };
  if (!life) return { ok: true, text: 'Remembered.' };
  if (saved.action === 'added' && saved.section)
    moveSectionToLife(saved.section, life === PERSONAL ? 'personal' : life);
  return { ok: true, text: `Remembered under ${life}.` };
}

function scheduleFromClaude(args: UnknownRecord): JobAnswer {
  const made = taskFromArgs(args, { bounds: { wordsGrantNothing: true } });
  if (!made.ok) return refusal(`Not scheduled: ${made.why}`);
  saveTask(made.task);
  const saved = listTasks().find(({ id }) => id === made.task.id);
  if (!saved?.nextRunAt) return refusal("The task could not be saved in Dorvane's schedule.");
  const next = new Date(saved.nextRunAt).toISOString();
  return {
    ok: true,
    text: `Scheduled in Dorvane: "${saved.name}", next run ${next} (it shows on the person's Scheduled page).`,
  };
}

export function sourcesFor(runTask: JobSources['runTask']): JobSources {
  return {
    dictations: () => readData().transcripts,
    notes: listNotes,
    facts: factsWithLife,
    lives: () => lifeContexts().flatMap(({ name }) => (name === SHARED ? [] : name)),
    recentRuns: listRuns,
    saveNote: (title, text) =>
      addNoteReturning(text, 'agent', Date.now(), title ? { title } : {}).note?.id ?? null,
    remember: rememberFromClaude,
    scheduleTask: scheduleFromClaude,
    toolOff: (name) => accessSwitches.current.toolsOff.includes(name),
    allowTasks: () => tasksAllowed(accessSwitches.current),
    runTask,
  };
}
