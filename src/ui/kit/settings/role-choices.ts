// The roles offered by "What you mostly do".
import { phrase } from '../language/phrase.ts';

export const rolePickerChoices = [
  {
    id: 'none',
    label: phrase('No particular role'),
    detail: phrase('Dorvane picks what each task needs, with no leaning.'),
  },
  {
    id: 'researcher',
    label: phrase('Researcher'),
    detail: phrase('Papers, sources, surveys, interviews and statistics.'),
  },
  {
    id: 'teacher',
    label: phrase('Teacher'),
    detail: phrase('Lesson plans, tests and rubrics, courses and clear explanations.'),
  },
  {
    id: 'office',
    label: phrase('Office work'),
    detail: phrase('Email, reports, spreadsheets, expenses and team processes.'),
  },
  {
    id: 'developer',
    label: phrase('Developer'),
    detail: phrase('Debugging, tests, Git, databases and deploying.'),
  },
  {
    id: 'it',
    label: phrase('IT'),
    detail: phrase('Fixing computers and networks, accounts and access, security.'),
  },
  {
    id: 'ai-builder',
    label: phrase('AI builder'),
    detail: phrase('Prompts, agents and chatbots, automations and testing AI.'),
  },
  {
    id: 'student',
    label: phrase('Student'),
    detail: phrase('Notes, homework help, essays, revision and applications.'),
  },
] as const;
