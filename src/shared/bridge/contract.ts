// The contract between the pages and the main process: one table, and the types that both sides take from it.
import type { Unsubscribe } from '../basics/emitter.ts';
import * as account from './channels/account.ts';
import * as agent from './channels/agent.ts';
import * as browser from './channels/browser.ts';
import * as commands from './channels/commands.ts';
import * as dictation from './channels/dictation.ts';
import * as documents from './channels/documents.ts';
import * as feedback from './channels/feedback.ts';
import * as grow from './channels/grow.ts';
import * as integrations from './channels/integrations.ts';
import * as jobs from './channels/jobs.ts';
import * as media from './channels/media.ts';
import * as meet from './channels/meet.ts';
import * as memory from './channels/memory.ts';
import * as notes from './channels/notes.ts';
import * as panels from './channels/panels.ts';
import * as settings from './channels/settings.ts';
import * as skills from './channels/skills.ts';
import * as updates from './channels/updates.ts';
import * as words from './channels/words.ts';
import type { MAIN_ONLY } from './main-only.ts';

export const CHANNELS = {
  teamchat: account.teamchat,
  realtime: settings.realtime,
  incognito: settings.incognito,
  org: account.org,
  knowledge: documents.knowledge,
  wake: commands.wake,
  song: media.song,
  platform: settings.platform,
  settings: settings.settings,
  deletions: settings.deletions,
  dictionary: words.dictionary,
  lexicon: words.lexicon,
  snippets: words.snippets,
  voiceShortcuts: commands.voiceShortcuts,
  history: dictation.history,
  transcriptClipboard: panels.transcriptClipboard,
  languagePanel: panels.languagePanel,
  account: account.account,
  models: account.models,
  privacy: account.privacy,
  integrations: integrations.integrations,
  integrationsHub: integrations.integrationsHub,
  googleDocs: integrations.googleDocs,
  alarm: notes.alarm,
  alarms: notes.alarms,
  clipboard: dictation.clipboard,
  stats: dictation.stats,
  local: dictation.local,
  recording: dictation.recording,
  shortcuts: dictation.shortcuts,
  browser: browser.browser,
  agent: agent.agent,
  update: updates.update,
  fix: commands.fix,
  notch: panels.notch,
  watch: browser.watch,
  sessions: panels.sessions,
  window: panels.window,
  overlay: panels.overlay,
  memory: memory.memory,
  onboarding: grow.onboarding,
  day: grow.day,
  grow: grow.grow,
  reviews: feedback.reviews,
  feedback: feedback.feedback,
  mcpConnectors: integrations.mcpConnectors,
  claudeAccess: integrations.claudeAccess,
  feedbackCard: feedback.feedbackCard,
  writingVoice: memory.writingVoice,
  persona: memory.persona,
  skills: skills.skills,
  learn: skills.learn,
  jobs: jobs.jobs,
  notes: notes.notes,
  read: documents.read,
  reminders: notes.reminders,
  changelog: updates.changelog,
  video: media.video,
  footage: media.footage,
  meet: meet.meet,
  pill: panels.pill,
};

/** What pages get: the table, with shorter ways to three of the agent's nested namespaces. */
export const PUBLIC_FORM = {
  ...CHANNELS,
  agent: { ...CHANNELS.agent, logins: CHANNELS.agent.credentials.logins },
  credentials: CHANNELS.agent.credentials,
  taskState: CHANNELS.agent.taskState,
};

type MembersOf<Table> = Table extends { kind: string; channel: string }
  ? Table
  : { [Name in keyof Table]: MembersOf<Table[Name]> }[keyof Table];

type TypesOf<Member> = 'types' extends keyof Member ? NonNullable<Member['types']> : never;

type ByChannel<Kind> = {
  [
    Member in Extract<
      MembersOf<typeof CHANNELS | typeof MAIN_ONLY>,
      { kind: Kind }
    > as 'types' extends keyof Member ? Member['channel'] : never
  ]: TypesOf<Member>;
};

/** The typed channels of each kind, by channel name. */
export type Calls = ByChannel<'call'>;
export type Sends = ByChannel<'send'>;
export type Pushes = ByChannel<'subscription'>;

type PageMember<Kind, Types> = [Types] extends [never]
  ? Kind extends 'local'
    ? (file: object) => string
    : unknown
  : Types extends { delivered: infer Delivered extends unknown[] }
    ? (callback: (...values: Delivered) => void) => Unsubscribe
    : Types extends { pageArgs: infer Args extends unknown[]; result: infer Result }
      ? (...args: Args) => Kind extends 'call' ? Promise<Result> : void
      : never;

type PageSide<Table> = {
  [Name in keyof Table]: Table[Name] extends { kind: infer Kind; channel: string }
    ? PageMember<Kind, TypesOf<Table[Name]>>
    : PageSide<Table[Name]>;
};

/** The `dorvane` object of every page. */
export type PageBridge = PageSide<typeof PUBLIC_FORM>;
