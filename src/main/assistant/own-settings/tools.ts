// The tools with which the agent works on Dorvane itself.
import { byAction, phraseOf, quoting } from '../../../shared/agent/step-words.ts';
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import { MINUTE_MS } from '../../../shared/basics/time.ts';
import { ONLY_READS, unverified } from '../../agent/reasoning/goal/coverage.ts';
import { showingWhatItFound, verifiedBy } from '../../agent/tools/checked.ts';
import { str } from '../../agent/tools/arguments.ts';
import { succeeded } from '../../agent/tools/failure.ts';
import { KEEPS_TO_ITSELF, type Tool, type ToolResult } from '../../agent/tools/tool.ts';
import { serverPrompt } from '../../core/routes/server-prompts.ts';
import { getSettings } from '../../core/store/settings.ts';
import { openDorvanePage } from '../../core/windows/main-window.ts';
import { helpFor } from './help/help-for.ts';
import { badArguments } from './lists/list-tool.ts';
import { keptByList, lists, runsCommand } from './lists/lists.ts';
import { CHANGES_EXAMPLE, editMemoryTool, keptByEdit } from './memory-edit.ts';
import { importFromAssistants } from './memory-import.ts';
import { DORVANE_PAGES, resolvePage } from './pages.ts';
import {
  changeSettings,
  changesSetting,
  loosenedBy,
  settingsCallAsks,
  settingStep,
} from './settings-tool.ts';
import { statusText } from './state.ts';

const SETTINGS_STEP = byAction(quoting('change the setting "{name}"', 'change a setting', 'setting'), {
  read: "check Dorvane's settings",
  undo: 'undo the last change to Dorvane',
  signout: 'sign out of Dorvane',
  'sign-out': 'sign out of Dorvane',
  export: 'export your Dorvane data',
  'delete-account': 'show where the account is deleted',
});

const settings: Tool = {
  name: 'dorvane.settings',
  summary: serverPrompt('tool.dorvane.settings', 1),
  args: '{ "action": "set", "setting": "dictation.cleanup", "value": "instant" } | { "action": "read" } | { "action": "undo" } | { "action": "signout" | "export" | "delete-account" }',
  step: (args) => settingStep(args) ?? phraseOf(SETTINGS_STEP, args),
  inPlainWords: (args) => (settingStep(args) ? { action: null, setting: null, value: null } : {}),
  actionClass: 'write',
  lane: 'quiet',
  paths: 'none',
  asks: settingsCallAsks,
  loosens: loosenedBy,
  changesOwn: changesSetting,
  // An export reads everything that Dorvane has stored.
  timeoutMs: null,
  ...KEEPS_TO_ITSELF,
  ...verifiedBy('the setting is read back after it is written', showingWhatItFound(changeSettings)),
};

const LISTS_EXAMPLE = [
  '{ "list": "dictionary", "action": "add", "term": "Rowan", "wrong"?: "Roan" }',
  '{ "list": "snippets", "action": "add", "trigger": "my address", "text": "…" }',
  '{ "list": "commands", "action": "add", "phrases": ["open standup"], "steps": [{ "kind": "url", "target": "https://meet.example.com/standup" }] } (commands are instant and run no agent; step kinds: launch, url, keys, text, snippet, wait; a launch target "@mail", "@calendar" or "@chat" opens the user\'s default app of that kind)',
  '{ "list": "routines", "action": "add", "phrases": ["message the team {text}"], "instruction": "Send {text} to #team on Slack", "apps": ["Slack"], "askFirst": true }',
  '{ "list": "commands" | "routines", "action": "run", "phrase": "open standup" }',
  '{ "list": "memory", "action": "show" }',
  '{ "list": "memory", "action": "edit", "text": "exact old fact", "to": "new wording" }',
  '{ "list": "memory", "action": "remove", "text": "exact fact" } — action: show | add | edit | remove',
].join(' | ');

const LISTS_STEP = byAction('change your lists in Dorvane', {
  '': 'look at your lists in Dorvane',
  show: 'look at your lists in Dorvane',
  list: 'look at your lists in Dorvane',
  run: quoting('run the voice command "{name}"', 'run a voice command', 'phrase'),
});

const listsTool: Tool = {
  name: 'dorvane.lists',
  summary: serverPrompt('tool.dorvane.lists', 2),
  args: LISTS_EXAMPLE,
  step: LISTS_STEP,
  counts: null,
  actionClass: 'write',
  verifier: unverified(
    'it changes what Dorvane keeps for the user, which shows nothing about any other task',
  ),
  lane: 'quiet',
  takesMachine: runsCommand,
  paths: 'none',
  keeps: keptByList,
  changesOwn: (args) => keptByList(args).length > 0,
  // A voice command that is run types and presses keys. What it does has been saved before, and is shown when it is new.
  ...KEEPS_TO_ITSELF,
  run: lists,
};

async function openPage({ page, pane, setting }: UnknownRecord): Promise<ToolResult> {
  const found = resolvePage(str(page ?? pane ?? setting));
  if (!found) {
    const ids = DORVANE_PAGES.map(({ id }) => id).join(', ');
    return badArguments(`Dorvane has no page called "${str(page)}". Pages: ${ids}.`);
  }
  openDorvanePage(found.route);
  return succeeded(`Opened Dorvane on ${found.label}.`);
}

const open: Tool = {
  name: 'dorvane.open',
  summary: serverPrompt('tool.dorvane.open', 1),
  args: '{ "page": "voice-shortcuts" | "settings/sounds" | "dictation.cleanup" | … }',
  step: quoting('open in Dorvane: "{name}"', 'open Dorvane', 'page'),
  actionClass: 'read',
  verifier: unverified('it only puts a page in front of the user'),
  lane: 'present',
  paths: 'none',
  ...KEEPS_TO_ITSELF,
  run: openPage,
};

const status: Tool = {
  name: 'dorvane.status',
  summary: serverPrompt('tool.dorvane.status', 1),
  args: '{}',
  step: "check Dorvane's settings",
  counts: null,
  actionClass: 'read',
  verifier: ONLY_READS,
  lane: 'quiet',
  paths: 'none',
  ...KEEPS_TO_ITSELF,
  run: async () => succeeded(statusText()),
};

const memoryImport: Tool = {
  name: 'memory.import',
  summary: serverPrompt('tool.memory.import', 1),
  args: '{ "from": "chatgpt" | "claude" | "gemini" | ["chatgpt", "gemini"] | "all" } — Dorvane\'s built-in memory import. Use it for "import my memory from ChatGPT" and the like; never open or type into those chat sites yourself.',
  step: 'bring in what other assistants know about you',
  counts: null,
  actionClass: 'write',
  verifier: unverified('it only adds to what is known about the user, which shows nothing about the task'),
  lane: 'quiet-browser',
  timeoutMs: 15 * MINUTE_MS,
  paths: 'none',
  ...KEEPS_TO_ITSELF,
  app: 'browser',
  run: importFromAssistants,
};

const memoryEdit: Tool = {
  name: 'memory.edit',
  summary: serverPrompt('tool.memory.edit', 1),
  args: `{ "action": "show", "category"?: "people" } | { "action": "apply", "changes": [${CHANGES_EXAMPLE}, { "op": "dedupe" }] } | { "action": "undo" } — view, rewrite, clean up and reorganise the user's saved memory. You CAN edit it: every change is backed up first, listed back, and undoable.`,
  step: 'go through your saved memory',
  counts: null,
  actionClass: 'write',
  verifier: unverified('it only changes what is known about the user, which shows nothing about the task'),
  lane: 'quiet',
  paths: 'none',
  keeps: keptByEdit,
  ...KEEPS_TO_ITSELF,
  run: editMemoryTool,
};

const help: Tool = {
  name: 'dorvane.help',
  summary: serverPrompt('tool.dorvane.help', 1),
  args: '{ "question": "how do I start dictating" }',
  step: "look in Dorvane's help",
  counts: null,
  actionClass: 'read',
  verifier: ONLY_READS,
  lane: 'quiet',
  paths: 'none',
  ...KEEPS_TO_ITSELF,
  run: async ({ question, topic }) => succeeded(helpFor(str(question ?? topic), getSettings())),
};

export const dorvaneToolSpecs: readonly Tool[] = [
  settings,
  listsTool,
  open,
  status,
  memoryImport,
  memoryEdit,
  help,
];
