// ClickUp: workspaces, their lists, and the tasks in them.
import { asList, asRecord } from '../../../../shared/basics/records.ts';
import { utcDayKey } from '../../../../shared/basics/time.ts';
import type { CheckedResult, ToolResult } from '../../../agent/tools/tool.ts';
import { str } from '../../connections/services/arguments.ts';
import { clip, holds } from '../../connections/services/texts.ts';
import { clickupTask, numericId } from '../formats/ids.ts';
import { dayArg } from '../formats/times.ts';
import type { CallArguments } from '../frame/call-arguments.ts';
import { lines, need, proved, refused, unconfirmed } from '../frame/outcomes.ts';
import { serviceTool } from '../frame/service-tool.ts';
import type { Service } from '../frame/service.ts';

const SPACES_READ = 10;
/** As many tasks as ClickUp gives at once. */
const PAGE = 100;
const MAX_SHOWN = 8000;
const CHECK = 'clickup.tasks read';

function taskText(item: unknown): string {
  const { name, status, due_date: due, assignees, url, id } = asRecord(item);
  const day = Number(due) > 0 && Number(due) < 8.64e15 ? utcDayKey(Number(due)) : '';
  const people = asList(assignees).map((person) => str(asRecord(person).username));
  return [
    `"${str(name)}"`,
    str(asRecord(status).status),
    day && `due ${day}`,
    people.join(', '),
    str(url),
    `task ${str(id)}`,
  ]
    .filter(Boolean)
    .join(' — ');
}

function taskOf(args: CallArguments): string {
  return args.read('task', clickupTask, '"task" is required — the task id or its link');
}

function listOf(args: CallArguments): string {
  return args.read('list', numericId, '"list" is required — the list id from clickup.tasks lists');
}

async function listWorkspaces(service: Service) {
  const { body } = await service.ask({ path: '/team' }, 'listing workspaces');
  return asList(asRecord(body).teams).map(asRecord);
}

async function workspaces(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes();
  const found = (await listWorkspaces(service)).map(
    ({ name, id }) => `- ${str(name)} — workspace ${str(id)}`,
  );
  return { ok: true, text: lines('Workspaces:', found, 'No workspaces were shared with Dorvane.') };
}

async function workspaceOf(args: CallArguments, service: Service): Promise<string> {
  const given = numericId(args.values.workspace);
  if (given) return given;
  const all = await listWorkspaces(service);
  if (all.length === 1 && all[0]) return str(all[0].id);
  return refused(
    `this account has ${all.length} workspaces — say which with "workspace" (see clickup.tasks workspaces)`,
  );
}

async function lists(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('workspace');
  const query = { archived: false };
  const path = `/team/${await workspaceOf(args, service)}/space`;
  const { spaces } = asRecord((await service.ask({ path, query }, 'listing spaces')).body);
  const found: string[] = [];
  const add = (items: unknown, where: string) => {
    for (const item of asList(items).map(asRecord))
      found.push(`- ${where} / ${str(item.name)} — list ${str(item.id)}`);
  };
  for (const space of asList(spaces).slice(0, SPACES_READ).map(asRecord)) {
    const base = `/space/${str(space.id)}`;
    const [loose, folders] = await Promise.all([
      service.peek({ path: `${base}/list`, query }),
      service.peek({ path: `${base}/folder`, query }),
    ]);
    if (loose?.ok) add(asRecord(loose.body).lists, str(space.name));
    if (!folders?.ok) continue;
    for (const folder of asList(asRecord(folders.body).folders).map(asRecord))
      add(folder.lists, `${str(space.name)} / ${str(folder.name)}`);
  }
  return { ok: true, text: lines(`${found.length} list(s):`, found, 'No lists.') };
}

async function list(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('list');
  const request = { path: `/list/${listOf(args)}/task`, query: { include_closed: false, subtasks: true } };
  const { tasks } = asRecord((await service.ask(request, 'listing tasks')).body);
  const found = asList(tasks).map((task) => `- ${taskText(task)}`);
  return {
    ok: true,
    text: lines(`${found.length} open task(s):`, found, 'No open tasks in that list.', PAGE),
  };
}

async function listComments(service: Service, id: string) {
  const answer = await service.peek({ path: `/task/${id}/comment` });
  return answer?.ok ? asList(asRecord(answer.body).comments).map(asRecord) : [];
}

async function read(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('task');
  const id = taskOf(args);
  const request = { path: `/task/${id}`, query: { include_markdown_description: true } };
  const { body } = await service.ask(request, 'reading the task');
  const { markdown_description: markdown, description } = asRecord(body);
  const comments = (await listComments(service, id)).map(
    ({ user, comment_text: text }) => `  ${str(asRecord(user).username)}: ${clip(str(text), 400)}`,
  );
  return {
    ok: true,
    text: [
      taskText(body),
      '',
      clip(str(markdown) || str(description), MAX_SHOWN),
      ...(comments.length > 0 ? ['', 'Comments:', ...comments] : []),
    ].join('\n'),
  };
}

async function comment(args: CallArguments, service: Service): Promise<CheckedResult> {
  args.takes('task', 'text');
  const task = taskOf(args);
  const text = args.requiredText('text', 20_000);
  const body = { comment_text: text, notify_all: false };
  const made = await service.ask({ method: 'POST', path: `/task/${task}/comment`, body }, 'commenting');
  const id = str(asRecord(made.body).id);
  const isThere = (await listComments(service, task)).some(
    (item) => str(item.id) === id && holds(str(item.comment_text), text),
  );
  if (!isThere)
    return unconfirmed('Commented on the task', 'reading the comments back did not show it', CHECK);
  return proved('Commented on the ClickUp task, read back.', {
    claim: 'the comment is on the ClickUp task, read back by id',
    detail: `comment ${id}`,
    sent: true,
  });
}

async function create(args: CallArguments, service: Service): Promise<CheckedResult> {
  args.takes('list', 'name', 'description', 'due');
  const path = `/list/${listOf(args)}/task`;
  const name = args.requiredText('name', 1000);
  const description = args.text('description', 60_000);
  // Noon, so that no time zone moves it to another day.
  const due = args.isGiven('due') && new Date(`${need(dayArg(args.values.due, 'due'))}T12:00:00`).getTime();
  if (Number.isNaN(due)) refused('"due" must be a date like 2026-10-02');
  const body = { name, ...(description && { markdown_content: description }), ...(due && { due_date: due }) };
  const made = await service.ask({ method: 'POST', path, body }, 'adding the task');
  const id = str(asRecord(made.body).id);
  const found = id ? await service.peek({ path: `/task/${id}` }) : null;
  const task = asRecord(found?.body);
  if (!found?.ok || task.name !== name)
    return unconfirmed(`Added "${name}"`, 'reading the task back did not show the same name', CHECK);
  return proved(`Added "${name}", read back — ${str(task.url)}`, {
    claim: `the ClickUp task "${name}" exists, read back by id`,
    detail: str(task.url),
  });
}

export const clickupTool = serviceTool({
  name: 'clickup.tasks',
  service: 'clickup',
  args: '{ "action": "workspaces" | "lists" | "list" | "read" | "create" | "comment", "workspace"?: "id", "list"?: "id", "task"?: "id or link", "name"?: "…", "description"?: "…", "due"?: "2026-10-02", "text"?: "…" }',
  reads: ['workspaces', 'lists', 'list', 'read'],
  actions: { workspaces, lists, list, read, create, comment },
});
