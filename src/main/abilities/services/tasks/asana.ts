// Asana: open tasks, and changing them.
import { asList, asRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import type { CheckedResult, ToolResult } from '../../../agent/tools/tool.ts';
import type { ConnectorRequest } from '../../connections/calls/service-call.ts';
import { str } from '../../connections/services/arguments.ts';
import { clip, holds } from '../../connections/services/texts.ts';
import { dayArg } from '../formats/times.ts';
import type { CallArguments } from '../frame/call-arguments.ts';
import { lines, need, proved, refused, unconfirmed } from '../frame/outcomes.ts';
import { serviceTool } from '../frame/service-tool.ts';
import type { Service } from '../frame/service.ts';

const MAX_NAME = 1000;
const MAX_NOTES = 60_000;
const MAX_SHOWN = 8000;
const TASK_FIELDS = { opt_fields: 'name,notes,due_on,completed,assignee.name,projects.name,permalink_url' };
const CHECK = 'asana.tasks read';

/** Asana puts every result into `data`. */
async function ask(service: Service, request: ConnectorRequest, what: string): Promise<unknown> {
  return asRecord((await service.ask(request, what)).body).data;
}

async function peek(service: Service, request: ConnectorRequest): Promise<unknown> {
  const answer = await service.peek(request);
  return answer?.ok ? asRecord(answer.body).data : null;
}

type Kind = 'workspace' | 'project' | 'task';

/** From an id, or from the link of a task or a project: ".../project/123/task/456?focus=true", or once ".../123/456/f". */
function idIn(value: unknown, kind: Kind): string | null {
  const text = str(value).trim();
  const [, id = text] =
    new RegExp(String.raw`/${kind}/(\d{5,})`).exec(text) ?? /\/(\d{5,})(?:\/f)?\/?$/.exec(text) ?? [];
  return /^\d{5,30}$/.test(id) ? id : null;
}

function idOf(args: CallArguments, key: Kind): string {
  return args.read(key, (value) => idIn(value, key), `"${key}" is required — the ${key} id`);
}

function taskText(item: unknown): string {
  const { name, completed, due_on: due, assignee, gid } = asRecord(item);
  const who = str(asRecord(assignee).name);
  return `${completed === true ? '[done] ' : ''}"${str(name)}"${due ? ` due ${str(due)}` : ''}${who && ` — ${who}`} — task ${str(gid)}`;
}

function listWorkspaces(service: Service): Promise<unknown> {
  return ask(service, { path: '/workspaces' }, 'listing workspaces');
}

async function workspaceOf(args: CallArguments, service: Service): Promise<string> {
  if (args.isGiven('workspace')) return idOf(args, 'workspace');
  const all = asList(await listWorkspaces(service));
  if (all.length === 1) return str(asRecord(all[0]).gid);
  return refused(
    `this account has ${all.length} workspaces — say which with "workspace" (see asana.tasks workspaces)`,
  );
}

async function workspaces(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes();
  const found = asList(await listWorkspaces(service))
    .map(asRecord)
    .map(({ name, gid }) => `- ${str(name)} — workspace ${str(gid)}`);
  return { ok: true, text: lines('Workspaces:', found, 'No workspaces.') };
}

async function projects(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('workspace');
  const query = { workspace: await workspaceOf(args, service), archived: false, opt_fields: 'name' };
  const found = asList(await ask(service, { path: '/projects', query }, 'listing projects'))
    .map(asRecord)
    .map(({ name, gid }) => `- ${str(name)} — project ${str(gid)}`);
  return { ok: true, text: lines(`${found.length} project(s):`, found, 'No projects.') };
}

async function list(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('project', 'workspace');
  const within = args.isGiven('project')
    ? { project: idOf(args, 'project') }
    : { assignee: 'me', workspace: await workspaceOf(args, service) };
  const query = { ...within, completed_since: 'now', ...TASK_FIELDS };
  const tasks = asList(await ask(service, { path: '/tasks', query }, 'listing tasks'));
  const found = tasks.map((task) => `- ${taskText(task)}`);
  return { ok: true, text: lines(`${found.length} open task(s):`, found, 'No open tasks.') };
}

async function read(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('task');
  const path = `/tasks/${idOf(args, 'task')}`;
  const task = asRecord(await ask(service, { path, query: TASK_FIELDS }, 'reading the task'));
  const query = { opt_fields: 'text,created_by.name,type,created_at' };
  const comments = asList(await peek(service, { path: `${path}/stories`, query }))
    .map(asRecord)
    .filter(({ type }) => type === 'comment')
    .map(({ created_by: author, text }) => `  ${str(asRecord(author).name)}: ${clip(str(text), 400)}`);
  return {
    ok: true,
    text: [
      `${taskText(task)} — ${str(task.permalink_url)}`,
      '',
      clip(str(task.notes), MAX_SHOWN),
      ...(comments.length > 0 ? ['', 'Comments:', ...comments] : []),
    ].join('\n'),
  };
}

/** The fields that a call sets, each only when it is given. */
function fieldsOf(args: CallArguments, isNew: boolean): UnknownRecord {
  const { completed, assignee } = args.values;
  const fields: UnknownRecord = {};
  const name = isNew ? args.requiredText('name', MAX_NAME) : args.text('name', MAX_NAME);
  if (name) fields.name = name;
  const notes = args.text('notes', MAX_NOTES);
  if (notes) fields.notes = notes;
  if ('due' in args.values) fields.due_on = need(dayArg(args.values.due, 'due'));
  if (typeof completed === 'boolean') fields.completed = completed;
  if (str(assignee)) fields.assignee = assignee === 'me' ? 'me' : args.emails('assignee', true)[0];
  return fields;
}

async function create(args: CallArguments, service: Service): Promise<CheckedResult> {
  const fields = fieldsOf(args, true);
  args.takes('name', 'notes', 'due', 'assignee', 'completed', 'project', 'workspace');
  const hasProject = args.isGiven('project');
  const data = {
    ...fields,
    ...(hasProject ? { projects: [idOf(args, 'project')] } : { workspace: await workspaceOf(args, service) }),
    // Without either it would be in nobody's list.
    ...(!hasProject && !fields.assignee && { assignee: 'me' }),
  };
  const made = await ask(service, { method: 'POST', path: '/tasks', body: { data } }, 'adding the task');
  const id = str(asRecord(made).gid);
  const task = asRecord(id && (await peek(service, { path: `/tasks/${id}`, query: TASK_FIELDS })));
  const name = str(fields.name);
  if (str(task.name) !== name)
    return unconfirmed(`Added "${name}"`, 'reading the task back did not show the same name', CHECK);
  return proved(`Added the task "${name}", read back — ${str(task.permalink_url)}`, {
    claim: `the Asana task "${name}" exists, read back by id`,
    detail: str(task.permalink_url),
  });
}

async function update(args: CallArguments, service: Service): Promise<CheckedResult> {
  const fields = fieldsOf(args, false);
  args.takes('task', 'name', 'notes', 'due', 'assignee', 'completed');
  const id = idOf(args, 'task');
  if (Object.keys(fields).length === 0)
    refused('say what to change — name, notes, due, assignee or completed');
  const path = `/tasks/${id}`;
  await ask(service, { method: 'PUT', path, body: { data: fields } }, 'changing the task');
  const found = await peek(service, { path, query: TASK_FIELDS });
  const task = asRecord(found);
  const isChanged = ['name', 'completed', 'due_on'].every(
    (key) => fields[key] === undefined || task[key] === fields[key],
  );
  if (!found || !isChanged)
    return unconfirmed('Changed the task', 'reading it back did not show the change', CHECK);
  return proved(`Changed "${str(task.name)}", read back.`, {
    claim: `the Asana task "${str(task.name)}" shows the change, read back by id`,
    detail: `task ${id}`,
  });
}

async function comment(args: CallArguments, service: Service): Promise<CheckedResult> {
  args.takes('task', 'text');
  const path = `/tasks/${idOf(args, 'task')}/stories`;
  const text = args.requiredText('text', 20_000);
  const made = await ask(service, { method: 'POST', path, body: { data: { text } } }, 'commenting');
  const id = str(asRecord(made).gid);
  const found = id ? await peek(service, { path: `/stories/${id}`, query: { opt_fields: 'text' } }) : null;
  if (!holds(str(asRecord(found).text), text))
    return unconfirmed('Commented on the task', 'reading the comment back did not show the same text', CHECK);
  return proved('Commented on the Asana task, read back.', {
    claim: 'the comment is on the Asana task, read back by id',
    detail: `story ${id}`,
    sent: true,
  });
}

export const asanaTool = serviceTool({
  name: 'asana.tasks',
  service: 'asana',
  args: '{ "action": "workspaces" | "projects" | "list" | "read" | "create" | "update" | "comment", "workspace"?: "…", "project"?: "…", "task"?: "…", "name"?: "…", "notes"?: "…", "due"?: "2026-10-02", "assignee"?: "me" | "sara@example.com", "completed"?: true, "text"?: "…" }',
  reads: ['workspaces', 'projects', 'list', 'read'],
  actions: { workspaces, projects, list, read, create, update, comment },
});
