// How an outside assistant is told what it can call.
import type { ClaudeToolName } from '../../src/shared/team/claude-tools.ts';

interface ToolText {
  description: string;
  properties: Record<string, { type: 'string' | 'integer'; description: string; enum?: string[] }>;
  required?: string[];
}

const LIFE = 'One part of the user\'s life, such as "Personal" or the name of a business of theirs.';
const QUERY = 'The words to look for. Every one of them must occur.';

export const TOOL_TEXTS: Record<ClaudeToolName, ToolText> = {
  search_dictations: {
    description:
      'Search what the user has dictated with Dorvane. Gives short matching pieces, newest first, with the time and the app that each was said into.',
    properties: {
      query: { type: 'string', description: QUERY },
      since: { type: 'string', description: 'Only from this day on, as YYYY-MM-DD.' },
      limit: { type: 'integer', description: 'How many to give, 1 to 20. 10 unless you say otherwise.' },
    },
    required: ['query'],
  },
  list_notes: {
    description:
      "List the user's notes in Dorvane, last changed first, each with its id and the beginning of its text. Read a whole one with get_note.",
    properties: {
      query: { type: 'string', description: `${QUERY} Leave it out to list them all.` },
      limit: { type: 'integer', description: 'How many to give, 1 to 20. 10 unless you say otherwise.' },
      offset: { type: 'integer', description: 'How many to pass over, to read on in a long list.' },
    },
  },
  get_note: {
    description: "Read one of the user's notes whole.",
    properties: { id: { type: 'string', description: 'Its id, as list_notes gives it.' } },
    required: ['id'],
  },
  search_memory: {
    description:
      'Search the facts that Dorvane remembers about the user: people, projects, preferences. Each comes with the part of their life that it belongs to.',
    properties: {
      query: { type: 'string', description: QUERY },
      life: { type: 'string', description: `${LIFE} Leave it out to search them all.` },
      limit: { type: 'integer', description: 'How many to give, 1 to 20. 10 unless you say otherwise.' },
    },
    required: ['query'],
  },
  list_recent_tasks: {
    description: "See what Dorvane's agent was last asked to do, and how each task ended.",
    properties: {
      limit: { type: 'integer', description: 'How many to give, 1 to 10. 5 unless you say otherwise.' },
    },
  },
  save_note: {
    description: "Save a note among the user's notes in Dorvane. Gives its id.",
    properties: {
      text: { type: 'string', description: 'The note, up to 20,000 characters.' },
      title: { type: 'string', description: 'Its title. Left out, it is taken from the text.' },
    },
    required: ['text'],
  },
  remember: {
    description:
      'Have Dorvane remember one lasting fact about the user, which they told you or asked you to keep. Passwords and other sensitive facts are refused.',
    properties: {
      fact: { type: 'string', description: 'One short sentence, up to 300 characters.' },
      life: { type: 'string', description: `${LIFE} Leave it out when unsure.` },
    },
    required: ['fact'],
  },
  schedule_task: {
    description:
      "Have Dorvane's agent do a task on the user's computer at a later time, once or again and again. It shows on their Scheduled page.",
    properties: {
      instruction: { type: 'string', description: 'The whole task, with every detail that it needs.' },
      name: { type: 'string', description: 'A short name for it.' },
      kind: {
        type: 'string',
        enum: ['once', 'daily', 'weekly', 'interval'],
        description: 'How often it runs.',
      },
      date: { type: 'string', description: 'For "once": the day, as YYYY-MM-DD, in the user\'s local time.' },
      time: { type: 'string', description: 'For all but "interval": the local time, as HH:MM on 24 hours.' },
      days: {
        type: 'string',
        description: 'For "weekly": the days as numbers, such as "1, 4". 0 is Sunday and 6 Saturday.',
      },
      every_minutes: { type: 'integer', description: 'For "interval": the minutes between two runs.' },
    },
    required: ['instruction', 'kind'],
  },
  start_task: {
    description:
      "Give Dorvane's agent a task on the user's computer, which it does now with their apps, files and browser. Gives what came of it once the task has ended, which can take minutes. Where it needs the user's approval it asks them on their screen and waits.",
    properties: {
      task: { type: 'string', description: 'The whole task, with every detail that it needs.' },
    },
    required: ['task'],
  },
};
