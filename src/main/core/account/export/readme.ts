// The text that tells the reader of an export what is in it.

/** With the local server there is no company to write to. A hosted build puts its address here. */
const PRIVACY_CONTACT = 'ask whoever gave you Dorvane.';

export const EXPORT_README = `Dorvane — everything we hold about you

This archive was made by "Export everything" in Dorvane (Settings > Privacy).

On this computer (the top level of this archive):
  dictations.json        what you dictated: what was heard, what was typed, when, where
  dictionary.json        your words and spellings
  snippets.json          your snippets
  code-snippets.json     the code that you saved by voice
  voice-shortcuts.json   your voice commands and agent routines
  settings.json          your settings (keys and tokens removed)
  agent-requests.json    what you asked the agent, and when
  jobs.json              your long jobs, automations and scheduled tasks
  notes.json, reminders.json, meetings/   your notes, reminders, meetings and their recordings
  books.json             the books that were read to you, and your places in them
  songs.json             the songs that were named for you, and the words heard in them
  videos/                the plans of your videos, and their spoken lines
  footage/               the edits of your recordings, and what is said in them
  memory/                what the agent remembers about you, what your other assistants
                         told it, and how you talk and write
  sound/                 your sound folders and services, and which sounds you chose
  skills/                the procedures that you added, and those that it learned
  ask/                   your Ask conversations
  audio/pending-dictation/   recordings still waiting to be turned into text
  audio/agent-requests/   recordings of what you last asked the agent

From Dorvane's server (server/):
  account.ndjson         your account, consents, devices, usage counts, preferences,
                         writing voice, feedback, connected services (never their keys),
                         agent requests we still hold, dataset contributions you can
                         still withdraw, and older recordings if any are still kept
  recordings/            those older recordings, if any

manifest.json lists every file in this archive.

Not included, and why: sign-in tokens and service keys (credentials, not data);
your wallet and saved logins (secrets); Dorvane's own prompts and code. Questions: ${PRIVACY_CONTACT}
`;
