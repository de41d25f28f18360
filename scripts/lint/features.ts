// The features in their order: each may import only from those before it. A new one gets its row after the last that it
// imports.

/** A folder, and what it holds. A folder within a row's folder may have a row of its own. */
export type FeatureRow = readonly [folder: string, holds: string];

/** Under src/main, between `core`, which stands on none of them, and `app`, which reaches each by its register.ts. */
export const MAIN_FEATURES: readonly FeatureRow[] = [
  ['language/text', 'passes over transcribed text: formatting, numbers, lists, emoji, grammar'],
  ['language/lexicon', "the user's words: dictionary, learned terms, spelling, vocabulary libraries"],

  ['speech/transcription', 'speech to text, by the provider or on this computer'],
  ['speech/cleanup', 'the request to a model that tidies a transcript, and the guards on its answer'],
  ['speech/wake', 'the wake word'],
  ['speech/quiet', "pausing and lowering other programs' sound while the microphone is open"],
  ['speech/synthesis', 'text to speech'],

  ['shell/settings', 'the settings record and what changing it does'],
  ['shell/menus', "the tray's and the bar's menus"],
  ['shell/updates', 'finding, staging and installing updates'],
  ['shell/hotkeys', 'the keyboard and mouse hook, and what each key starts'],
  ['shell/delivery', 'getting text into the focused program, and out of it'],
  ['shell/panels', 'the floating windows: bar, card, sessions, clipboard'],
  ['shell/feedback', 'the feedback card and reviews'],

  ['dictation', 'a dictation from the key to the delivered text'],
  ['dictation/quillet', 'voice coding'],

  ['agent/store', "the agent's records: runs, traces, spending, the state of tasks"],
  ['agent/reasoning', 'what a request means, its plan, its goal and the evidence; decisions without effects'],
  ['agent/safety', 'what may run, what must be asked for, and what is refused'],
  ['agent/tools', 'the registry of tools, and the tools that belong to no other feature'],
  ['agent/model', 'requests to the model, their routes and their cost'],
  ['agent/loop', 'one run, turn by turn'],
  ['agent/runs', 'starting, routing, following and stopping runs'],
  ['agent/memory', 'what the agent knows about the user'],

  ['abilities/overlay', "the agent's pointer on the screen"],
  ['abilities/credentials', 'the wallet'],
  ['abilities/documents', 'reading documents, pictures and scans'],
  ['abilities/files', 'finding, reading and changing files'],
  ['abilities/desktop', 'programs, windows, mouse, keyboard and screen'],
  ['abilities/browser', "the user's browser, through the browser helper"],
  ['abilities/mcp', 'tool servers, local and remote'],
  ['abilities/background', "the agent's own browser, chat tools and app integrations"],
  ['abilities/connections', 'sign-ins to outside services, and their calls'],
  ['abilities/services', 'tools for mail, calendar, chat, notes and trackers'],
  ['abilities/skills', "the procedure library, the user's skills, and learning from runs"],
  ['abilities/research', 'web search, and the history of pages, domains and names'],
  ['abilities/coding', 'coding agents in terminals, watched to the end'],
  ['abilities/writing', 'writing Word, PDF, HTML and workbook files'],
  ['abilities/office', 'working in Word, Excel and Outlook themselves'],
  ['abilities/folders', 'client and project folders, searched and cited'],

  ['work/routines', 'scheduled tasks'],
  ['work/tasks', 'the ledgers of long tasks'],
  ['work/jobs', 'background jobs with milestones and budgets'],

  ['personal/notes', 'notes, reminders and alarms'],
  ['personal/reader', 'reading aloud'],
  ['personal/gdocs', 'writing Google Docs'],
  ['personal/meetings', 'meetings: recording, speakers, Wraps'],
  ['personal/index', 'the sealed search index of what the user said, did and met'],
  ['personal/ask', "cited answers from the user's own records"],
  ['personal/style', "the persona, the user's writing voice, and importing memory"],

  ['studio/music', 'naming and playing songs'],
  ['studio/video', 'planning a video: facts, storyboard, checks, timing, brand'],
  ['studio/video-render', 'painting and encoding a video, with its sound'],
  ['studio/video-projects', 'the tools that make a video, and its export jobs'],
  ['studio/media', 'transcripts of videos and recordings'],
  ['studio/footage', "editing the user's own recordings, and their frames"],
  ['studio/handoff', 'taking an edit on into a desktop editor'],
  ['studio/sound', 'the sound library, music choice and mix checks'],

  ['assistant/commands', 'voice commands and voice shortcuts'],
  ['assistant/agent-voice', 'talking to the agent'],
  ['assistant/grow', 'progress, streaks and the day card'],
  ['assistant/learn', 'learning a job that the user shows, and Study'],
  ['assistant/own-settings', "the agent reads and changes Dorvane's own settings"],
  ['assistant/telegram', 'tasks and approvals from the phone'],
  ['assistant/team', 'outside assistants, named agents and the workspace'],
];

/** Under src/ui, from the kit up to `app`, whose tables list the pages and windows of all others. */
export const UI_FEATURES: readonly FeatureRow[] = [
  ['kit', 'tokens, components, translation, the bridge, data that several pages follow'],
  ['render', 'the page that paints videos, a second page of the build'],
  ['shell', "routes, gates, the main window's frame, the Settings page"],

  ['dictation/bar', 'the dictation bar, which records'],
  ['dictation/wake', 'the hidden window that listens for the wake word'],
  ['dictation/shortcuts', 'choosing keys'],
  ['dictation/clipboard', 'the clipboard window'],
  ['dictation/fix-chip', 'the chip that offers a correction'],
  ['dictation/language-picker', 'the language window'],
  ['dictation/dictionary', 'the Dictionary page'],
  ['dictation/snippets', 'the Snippets page'],
  ['dictation/style-presets', 'the Style presets page'],
  ['dictation/voice-shortcuts', 'the Voice shortcuts page'],

  ['agent/providers', "the model providers' names and marks"],
  ['agent/agent-page', 'the Agent page'],
  ['agent/card', 'the agent card'],
  ['agent/coding', "coding jobs: their list, and their terminals on the agent's card"],
  ['agent/overlay', "the agent's pointer"],
  ['agent/sessions', 'the windows of running and past sessions'],
  ['agent/scheduled', 'the Scheduled page'],
  ['agent/jobs', 'the Jobs page'],
  ['agent/wallet', 'the Wallet page'],
  ['agent/memory', 'what the agent knows about the user'],
  ['agent/mcp', 'tool servers'],
  ['agent/watch', "the window on the agent's own browser"],
  ['agent/skills', 'the Skills page and the window that learns a job'],
  ['agent/folders', 'client and project folders'],
  ['agent/team', 'team chat and the workspace'],

  ['personal/notes', 'the Notes page and the alarm window'],
  ['personal/reader', 'the Read aloud page'],
  ['personal/ask', 'the Ask and Study pages'],
  ['personal/meetings', 'the Meetings page, Wraps and the live transcript'],
  ['personal/style', 'the persona and the writing voice'],

  ['studio/song', 'the song windows'],
  ['studio/video', 'videos'],

  ['general/grow', 'the Progress page and the leaderboard'],
  ['general/integrations', 'the Integrations page'],
  ['general/settings', 'the panes of the Settings page'],
  ['general/feedback', 'the feedback window and reviews'],
  ['general/home', 'the Home page'],
  ['general/onboarding', 'the first run'],

  ['app', 'the tables of pages, windows and settings blocks'],
  ['main.tsx', "the entry of every window's page"],
];
