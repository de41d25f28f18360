// The main window's pages, by the first word of their route.
import type { PageViews } from '../shell/views.ts';

export const PAGE_VIEWS: PageViews = {
  agent: async () => {
    (await import('../agent/folders/on-agent-page.tsx')).showFoldersOnAgentPage();
    (await import('../agent/team/agents/on-agent-page.tsx')).showAgentsOnAgentPage();
    return (await import('../agent/agent-page/agent-page.tsx')).AgentPage;
  },
  'team-chat': async () => (await import('../agent/team/team-page.tsx')).TeamPage,
  workspace: async () => (await import('../agent/team/workspace/workspace-page.tsx')).WorkspacePage,
  'shared-memory': async () => (await import('../agent/team/memory/shared-memory-page.tsx')).SharedMemoryPage,
  'business-memory': async () =>
    (await import('../agent/team/memory/business-memory-page.tsx')).BusinessMemoryPage,
  ask: async () => (await import('../personal/ask/ask-page.tsx')).AskPage,
  study: async () => (await import('../personal/ask/ask-page.tsx')).StudyPage,
  home: async () => (await import('../general/home/home-page.tsx')).HomePage,
  progress: async () => (await import('../general/grow/progress/progress-page.tsx')).ProgressPage,
  leaderboard: async () => (await import('../general/grow/leaderboard/leaderboard-page.tsx')).LeaderboardPage,
  changelog: async () => (await import('../shell/changelog/changelog-page.tsx')).ChangelogPage,
  dictionary: async () => (await import('../dictation/dictionary/dictionary-page.tsx')).DictionaryPage,
  integrations: async () => (await import('../general/integrations/integrations-page.tsx')).IntegrationsPage,
  meetings: async () => (await import('../personal/meetings/page/meetings-page.tsx')).MeetingsPage,
  wrap: async () => (await import('../personal/meetings/wrap/wrap-page.tsx')).WrapPage,
  notes: async () => (await import('../personal/notes/page/notes-page.tsx')).NotesPage,
  scheduled: async () => (await import('../agent/scheduled/scheduled-page.tsx')).ScheduledPage,
  jobs: async () => {
    (await import('../agent/skills/learn/show-on-jobs-page.ts')).showLearnOnJobsPage();
    return (await import('../agent/jobs/jobs-page.tsx')).JobsPage;
  },
  skills: async () => (await import('../agent/skills/skills-page.tsx')).SkillsPage,
  snippets: async () => (await import('../dictation/snippets/snippets-page.tsx')).SnippetsPage,
  'voice-shortcuts': async () =>
    (await import('../dictation/voice-shortcuts/voice-shortcuts-page.tsx')).VoiceShortcutsPage,
  styles: async () => (await import('../dictation/style-presets/style-presets-page.tsx')).StylePresetsPage,
  reader: async () => (await import('../personal/reader/reader-page.tsx')).ReaderPage,
  recording: async () => (await import('../studio/video/recording/recording-page.tsx')).RecordingPage,
  settings: async () => (await import('../shell/settings/settings-page.tsx')).SettingsPage,
  wallet: async () => (await import('../agent/wallet/wallet-page.tsx')).WalletPage,
};
