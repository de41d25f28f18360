// Todoist: open tasks, new ones, and completing them.
import { asList, asRecord } from '../../../../shared/basics/records.ts';
import { confirmed } from '../../../agent/tools/checked.ts';
import type { CheckedResult, ToolResult } from '../../../agent/tools/tool.ts';
import { str } from '../../connections/services/arguments.ts';
import type { CallArguments } from '../frame/call-arguments.ts';
import { lines, proved, refused, unconfirmed } from '../frame/outcomes.ts';
import { serviceTool } from '../frame/service-tool.ts';
import type { Service } from '../frame/service.ts';

const ID = /^[a-z\d]{1,40}$/i;
const CHECK = 'todoist.tasks list';

function taskLine(item: unknown): string {
  const { content, checked, due, id } = asRecord(item);
  const { string, date } = asRecord(due);
  const when = str(string) || str(date);
  return `- ${checked === true ? '[done] ' : ''}"${str(content)}"${when && ` due ${when}`} — task ${str(id)}`;
}

/** From an id, or from a link, which ends in the task's words and its id. */
function taskId(value: unknown): string | null {
  const text = str(value).trim().replace(/\/$/, '');
  const id = text.includes('/task/') ? text.split('/').at(-1)?.split('-').at(-1) : text;
  return id && ID.test(id) ? id : null;
}

function projectOf(args: CallArguments): string {
  if (!args.isGiven('project')) return '';
  return args.matching('project', ID, '"project" must be a project id from todoist.tasks projects');
}

async function projects(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes();
  const { body } = await service.ask({ path: '/projects', query: { limit: 200 } }, 'listing projects');
  const found = asList(asRecord(body).results)
    .map(asRecord)
    .map(({ name, id }) => `- ${str(name)} — project ${str(id)}`);
  return { ok: true, text: lines('Projects:', found, 'No projects.') };
}

async function list(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('project', 'filter', 'limit');
  const limit = args.limit(50, 200);
  const filter = args.text('filter', 500);
  const project = projectOf(args);
  const { body } = filter
    ? await service.ask({ path: '/tasks/filter', query: { query: filter, limit } }, 'filtering tasks')
    : await service.ask(
        { path: '/tasks', query: { limit, project_id: project || undefined } },
        'listing tasks',
      );
  const found = asList(asRecord(body).results).map(taskLine);
  return { ok: true, text: lines(`${found.length} open task(s):`, found, 'No open tasks.', limit) };
}

const dueIn = (task: unknown) => asRecord(asRecord(task).due);

/** A task that comes again stays open, and moves to its next day. */
function movedOn(before: unknown, after: unknown): boolean {
  const [then, now] = [before, after].map((task) => str(dueIn(task).date));
  return dueIn(after).is_recurring === true && then !== '' && now !== '' && then !== now;
}

async function complete(args: CallArguments, service: Service): Promise<CheckedResult> {
  args.takes('task');
  const id = args.read('task', taskId, '"task" is required — the task id from todoist.tasks list');
  const before = await service.peek({ path: `/tasks/${id}` });
  await service.ask({ method: 'POST', path: `/tasks/${id}/close` }, 'completing the task');
  const found = await service.peek({ path: `/tasks/${id}` });
  if (found?.status === 404)
    return confirmed(`Completed task ${id}; it no longer reads back as an open task.`);
  const { checked, content } = asRecord(found?.body);
  if (found?.ok && movedOn(before?.body, found.body)) {
    const next = str(dueIn(found.body).date);
    return proved(`Completed "${str(content)}" for this time; it comes again on ${next}, read back.`, {
      claim: `the Todoist task "${str(content)}" is completed for this time, read back`,
      detail: `task ${id}, next on ${next}`,
    });
  }
  if (!found?.ok || checked !== true)
    return unconfirmed(`Asked Todoist to complete task ${id}`, 'reading it back still shows it open', CHECK);
  return proved(`Completed "${str(content)}", read back.`, {
    claim: `the Todoist task "${str(content)}" is completed, read back`,
    detail: `task ${id}`,
  });
}

async function create(args: CallArguments, service: Service): Promise<CheckedResult> {
  args.takes('content', 'description', 'due', 'project', 'priority');
  const content = args.requiredText('content', 500);
  const description = args.text('description', 16_000);
  const due = args.text('due', 100);
  const project = projectOf(args);
  const priority = args.isGiven('priority') ? Number(args.values.priority) : undefined;
  if (priority !== undefined && ![1, 2, 3, 4].includes(priority))
    refused('"priority" is 1 (normal) to 4 (urgent)');
  const body = {
    content,
    ...(description && { description }),
    ...(due && { due_string: due }),
    ...(project && { project_id: project }),
    ...(priority && { priority }),
  };
  const made = await service.ask({ method: 'POST', path: '/tasks', body }, 'adding the task');
  const id = str(asRecord(made.body).id);
  const found = id ? await service.peek({ path: `/tasks/${id}` }) : null;
  const task = asRecord(found?.body);
  if (!found?.ok || task.content !== content)
    return unconfirmed(`Added "${content}"`, 'reading the task back did not show the same text', CHECK);
  const when = str(asRecord(task.due).string);
  return proved(`Added "${content}", read back${when && `, due ${when}`}.`, {
    claim: `the Todoist task "${content}" exists, read back by id`,
    detail: `task ${id}`,
  });
}

export const todoistTool = serviceTool({
  name: 'todoist.tasks',
  service: 'todoist',
  args: '{ "action": "projects" | "list" | "create" | "complete", "project"?: "id", "filter"?: "today", "task"?: "id", "content"?: "…", "description"?: "…", "due"?: "tomorrow 5pm", "priority"?: 4, "limit"?: 50 }',
  reads: ['projects', 'list'],
  actions: { projects, list, create, complete },
});
