// A run's broad kind, told from the tools that it used and never from its words.

/** An entry that ends in "*" is a prefix. A tool counts for its first row, and the earlier row wins a tie. */
const CATEGORIES = [
  ['email', 'gmail.*'],
  ['calendar', 'calendar.* google.meet* zoom.*'],
  ['messaging', 'slack.* discord.* telegram.* whatsapp.* teams.*'],
  ['browser', 'page.* tabs.* background.* url.open'],
  [
    'documents',
    'files.* doc.* docs.* sheet.* dropbox.* obsidian.* notion.* google.docs google.drive google.sheets',
  ],
  ['code', 'code.* github.* shell.* jira.* linear.*'],
  [
    'work_apps',
    'hubspot.* stripe.* shopify.* airtable.* asana.* clickup.* todoist.* trello.* figma.* linkedin.* x.*',
  ],
  ['media', 'media.* read.* video.transcribe'],
  ['notes', 'notes.save note.write memory.save'],
  ['research', 'web.search'],
  ['desktop', 'app.* screen.* cursor.* keys.* text.* clipboard.*'],
] as const;

export type TaskKind = (typeof CATEGORIES)[number][0] | 'question';

export const TASK_KINDS: readonly TaskKind[] = [...CATEGORIES.map(([kind]) => kind), 'question'];

/** Whether a blank-separated list of names and "prefix*" entries holds the name. */
export function isListed(name: string, list: string): boolean {
  return list
    .split(' ')
    .some((entry) => (entry.endsWith('*') ? name.startsWith(entry.slice(0, -1)) : name === entry));
}

export function agentTaskKind(toolNames: readonly string[]): TaskKind {
  const kinds = toolNames.map((name) => CATEGORIES.find(([, tools]) => isListed(name, tools))?.[0]);
  let best: { kind: TaskKind; count: number } = { kind: 'question', count: 0 };
  for (const [kind] of CATEGORIES) {
    const count = kinds.filter((found) => found === kind).length;
    if (count > best.count) best = { kind, count };
  }
  return best.kind;
}
