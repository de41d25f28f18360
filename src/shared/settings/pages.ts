// The pages of the main window. A page opens at "#/" followed by its id.

export const PAGES = [
  { id: 'home', label: 'Home', summary: "Tell Dorvane something, and see today's work, typed or done." },
  {
    id: 'ask',
    label: 'Ask',
    summary: 'Ask one question across your meetings, notes, dictations and connected apps.',
  },
  {
    id: 'agent',
    label: 'Agent',
    summary:
      'Give the agent work and follow it like a chat: progress, questions, approvals and the files it made.',
  },
  {
    id: 'team-chat',
    label: 'Team chat',
    summary:
      "Keep each client's or project's files in a folder the AI answers from. With a hosted service, chat with your team and the AI together.",
  },
  {
    id: 'study',
    label: 'Study',
    summary: 'Learn step by step with a teacher that keeps your study chat for next time.',
  },
  { id: 'notes', label: 'Notes', summary: 'Notes you said or typed, with reminders and alarms.' },
  { id: 'dictionary', label: 'Dictionary', summary: 'Names and words Dorvane should always spell your way.' },
  {
    id: 'wallet',
    label: 'Wallet',
    summary: 'Your logins, payment methods, secret keys and identity, kept encrypted on this computer.',
  },
  { id: 'reader', label: 'Read aloud', summary: 'Books, PDFs and pages read to you on this computer.' },
  { id: 'jobs', label: 'Jobs', summary: 'Longer work the agent does for you while you do something else.' },
  { id: 'scheduled', label: 'Scheduled', summary: 'Tasks that run by themselves at the times you set.' },
  { id: 'meetings', label: 'Meetings', summary: 'Recordings, transcripts and notes from your calls.' },
  { id: 'integrations', label: 'Integrations', summary: 'The accounts and apps the agent may use for you.' },
  { id: 'skills', label: 'Add a skill', summary: 'Teach the agent a new task by adding a skill.' },
  { id: 'snippets', label: 'Snippets', summary: 'Say a short phrase and a saved block of text is typed.' },
  {
    id: 'voice-shortcuts',
    label: 'Voice shortcuts',
    summary: 'Say a phrase and a set of steps runs. Not your keyboard keys.',
  },
  {
    id: 'styles',
    label: 'Style presets',
    summary: 'How your dictations come out, such as formal or casual.',
  },
  {
    id: 'progress',
    label: 'Progress',
    summary: 'Your streak, daily goal, level, challenges and achievements.',
  },
  {
    id: 'leaderboard',
    label: 'Leaderboard',
    summary: "Everyone's streaks and XP, and where you stand. Hide yourself any time.",
  },
  {
    id: 'workspace',
    label: 'Workspace',
    summary: "Your company's seats, people, teams, budgets and invites.",
  },
  {
    id: 'shared-memory',
    label: 'Shared memory',
    summary: 'What your team and company have shared, each item with who it came from.',
  },
  {
    id: 'business-memory',
    label: 'Business memory',
    summary: "The company's own knowledge, and the Business mind that gathers it.",
  },
] as const;

export type PageInfo = (typeof PAGES)[number];
export type PageId = PageInfo['id'];

/** What the rail shows in the "main" mode. */
export const MAIN_PAGES: readonly PageId[] = ['home', 'ask', 'agent', 'team-chat', 'notes', 'integrations'];

export const ALWAYS_SHOWN = 'home' satisfies PageId;

/** On the rail whatever the mode. */
export const ALWAYS_PINNED: readonly PageId[] = [ALWAYS_SHOWN, 'team-chat', 'leaderboard'];

/** Known only to members of an organisation. */
const ENTERPRISE_PAGES: readonly PageId[] = ['workspace', 'shared-memory', 'business-memory'];

/** Only a hosted service has anything to show there. */
export const HOSTED_PAGES: readonly PageId[] = ['leaderboard'];

export function knownPages(inWorkspace: boolean, isHosted = true): PageId[] {
  const unknown = [...(inWorkspace ? [] : ENTERPRISE_PAGES), ...(isHosted ? [] : HOSTED_PAGES)];
  return PAGES.map((page) => page.id).filter((id) => !unknown.includes(id));
}

export function pageInfo(id: string): PageInfo | undefined {
  return PAGES.find((page) => page.id === id);
}
