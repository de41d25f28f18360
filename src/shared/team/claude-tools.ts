// What an outside assistant may call, the permission that each call needs, and the jobs that calls become.

/** What an access key allows. Every key can read. */
export const ACCESS_SCOPES = ['read', 'write', 'run'] as const;
export type AccessScope = (typeof ACCESS_SCOPES)[number];

export const CLAUDE_TOOLS = [
  { name: 'search_dictations', scope: 'read', label: 'Search your dictations (short matching pieces)' },
  { name: 'list_notes', scope: 'read', label: 'List your notes' },
  { name: 'get_note', scope: 'read', label: 'Read a note' },
  { name: 'search_memory', scope: 'read', label: 'Search what Dorvane remembers' },
  { name: 'list_recent_tasks', scope: 'read', label: 'See your recent tasks' },
  { name: 'save_note', scope: 'write', label: 'Save a note' },
  { name: 'remember', scope: 'write', label: 'Remember a fact' },
  // What it saves runs later, so it takes both.
  { name: 'schedule_task', scope: 'write', also: 'run', label: 'Schedule a task' },
  { name: 'start_task', scope: 'run', label: 'Start a task on this computer' },
] as const satisfies readonly { name: string; scope: AccessScope; also?: AccessScope; label: string }[];

export type ClaudeTool = (typeof CLAUDE_TOOLS)[number];
export type ClaudeToolName = ClaudeTool['name'];

/** A job has its tool's name, but for the one that starts a run. */
export const CLAUDE_JOB_KINDS = [
  'search_dictations',
  'list_notes',
  'get_note',
  'search_memory',
  'list_recent_tasks',
  'save_note',
  'remember',
  'schedule_task',
  'agent_task',
] as const;
export type ClaudeJobKind = (typeof CLAUDE_JOB_KINDS)[number];

export function toolOfKind(kind: string): string {
  return kind === 'agent_task' ? 'start_task' : kind;
}

export function kindOfTool(name: ClaudeToolName): ClaudeJobKind {
  return name === 'start_task' ? 'agent_task' : name;
}

export function claudeTool(name: unknown): ClaudeTool | undefined {
  return CLAUDE_TOOLS.find((tool) => tool.name === name);
}

/** What is read by the assistant, and of which `data` holds the same in fields. */
export interface JobAnswer {
  ok: boolean;
  text: string;
  data?: Record<string, unknown>;
}

export const TOOL_OFF = 'The user switched this off in Dorvane (Integrations, Claude).';
export const TASKS_OFF =
  'Starting tasks from Claude is switched off on this computer. The user can switch it on in Dorvane: Integrations, Claude.';

/** The user's own switches said no, where anything else that failed did so by itself. */
export function refusedBySwitch({ ok, text }: JobAnswer): boolean {
  return !ok && (text === TOOL_OFF || text === TASKS_OFF);
}
