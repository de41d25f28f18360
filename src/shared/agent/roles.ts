// What the person mostly does. A chosen role leans the skills that every request is given.

export const WORK_ROLES = [
  { id: 'none', label: 'No particular role', detail: 'Dorvane picks what each task needs, with no leaning.' },
  { id: 'researcher', label: 'Researcher', detail: 'Papers, sources, surveys, interviews and statistics.' },
  {
    id: 'teacher',
    label: 'Teacher',
    detail: 'Lesson plans, tests and rubrics, courses and clear explanations.',
  },
  {
    id: 'office',
    label: 'Office work',
    detail: 'Email, reports, spreadsheets, expenses and team processes.',
  },
  { id: 'developer', label: 'Developer', detail: 'Debugging, tests, Git, databases and deploying.' },
  { id: 'it', label: 'IT', detail: 'Fixing computers and networks, accounts and access, security.' },
  {
    id: 'ai-builder',
    label: 'AI builder',
    detail: 'Prompts, agents and chatbots, automations and testing AI.',
  },
  { id: 'student', label: 'Student', detail: 'Notes, homework help, essays, revision and applications.' },
] as const;

export type WorkRole = (typeof WORK_ROLES)[number]['id'];

function isWorkRole(value: unknown): value is WorkRole {
  return WORK_ROLES.some(({ id }) => id === value);
}

/** The skill tag of a role; null for none. */
export function roleHint(role: unknown): string | null {
  return isWorkRole(role) && role !== 'none' ? `role.${role}` : null;
}
