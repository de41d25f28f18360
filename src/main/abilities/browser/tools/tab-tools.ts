// The browser's tabs and history, and moving a tab from page to page.
import { onAddress, quoting } from '../../../../shared/agent/step-words.ts';
import { reportedTab } from '../../../agent/model/aim/tab-binding.ts';
import { ONLY_READS, unverified } from '../../../agent/reasoning/goal/coverage.ts';
import { asksByAddress } from '../../../agent/safety/addresses.ts';
import { num, str, tabOf } from '../../../agent/tools/arguments.ts';
import { fail, failed } from '../../../agent/tools/failure.ts';
import { backgroundWork, wantsToSee } from '../../../agent/tools/sharing/background-work.ts';
import type { Tool } from '../../../agent/tools/tool.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { failureToOpen } from '../bridge/background-tab.ts';
import { BROWSES, browser } from './page-command.ts';

const LOAD_MS = 45_000;
const WEB_ADDRESS = /^https?:\/\/./i;

const ONLY_MOVES = unverified('it says where the tab is, and only reading the page shows what is there');

const open: Tool = {
  name: 'tabs.open',
  summary: serverPrompt('tool.tabs.open', 1),
  args: '{ "url": "https://app.example.com/inbox", "active": false }',
  step: onAddress('open {name}'),
  actionClass: 'read',
  verifier: ONLY_MOVES,
  lane: 'quiet-browser',
  tabScoped: true,
  timeoutMs: LOAD_MS,
  asks: asksByAddress,
  paths: 'none',
  ...BROWSES,
  async run(args, { task = '' }) {
    const url = str(args.url).trim();
    if (!WEB_ADDRESS.test(url)) {
      return failed(
        fail(
          'BAD_ARGS',
          `"${url}" is not a web address, and opening it would land on a blank extension page that no page tool can read.`,
          'pass a full url starting http:// or https://. If you wanted a page that is already open, do not open a tab at all — tabs.list shows what is there and tabs.activate switches to it.',
        ),
      );
    }
    const active = args.active !== false && (!backgroundWork().background || wantsToSee(task));
    const opened = await browser('tabs.open', { url, active, ...(active && { background: false }) }, LOAD_MS);
    if (!opened.ok) return { ...opened, text: failureToOpen({ ok: false, error: opened.text }) };
    const tabId = !active && reportedTab(opened.text);
    if (!tabId) return opened;
    return {
      ok: true,
      text: `${opened.text}\nOpened in the BACKGROUND — the user did not see it and their own tab is still in front. Page tools you call without a tabId now go to this tab (${tabId}); pass another tabId only to work somewhere else.`,
    };
  },
};

const list: Tool = {
  name: 'tabs.list',
  summary: serverPrompt('tool.tabs.list', 1),
  args: '{}',
  step: 'see which pages are open',
  answers: 'content',
  counts: null,
  actionClass: 'read',
  verifier: ONLY_READS,
  lane: 'quiet-browser',
  tabScoped: true,
  paths: 'none',
  ...BROWSES,
  run: () => browser('tabs.list', {}),
};

const activate: Tool = {
  name: 'tabs.activate',
  summary: serverPrompt('tool.tabs.activate', 1),
  args: '{ "tabId": 481 }',
  step: 'switch to another tab',
  actionClass: 'read',
  verifier: ONLY_MOVES,
  lane: 'present',
  paths: 'none',
  ...BROWSES,
  run: (args) => browser('tabs.activate', { tabId: 0, ...tabOf(args) }),
};

const close: Tool = {
  name: 'tabs.close',
  summary: serverPrompt('tool.tabs.close', 1),
  args: '{ "tabId": 481 }',
  step: 'close the page',
  actionClass: 'write',
  verifier: unverified('only tabs.list shows that the tab is gone'),
  lane: 'quiet-browser',
  tabScoped: true,
  paths: 'none',
  ...BROWSES,
  run: (args) => browser('tabs.close', { tabId: 0, ...tabOf(args) }),
};

const navigate: Tool = {
  name: 'page.navigate',
  summary: serverPrompt('tool.page.navigate', 1),
  args: '{ "url": "https://console.example.com/projects" }',
  step: onAddress('open {name}'),
  inTab: 'changes',
  actionClass: 'read',
  verifier: ONLY_MOVES,
  lane: 'browser',
  tabScoped: true,
  timeoutMs: LOAD_MS,
  asks: asksByAddress,
  paths: 'none',
  ...BROWSES,
  run: (args) => browser('page.navigate', { ...tabOf(args), url: str(args.url) }, LOAD_MS),
};

const back: Tool = {
  name: 'page.back',
  summary: serverPrompt('tool.page.back', 1),
  args: '{}',
  step: 'go back a page',
  inTab: 'changes',
  actionClass: 'read',
  verifier: ONLY_MOVES,
  lane: 'quiet-browser',
  tabScoped: true,
  paths: 'none',
  ...BROWSES,
  run: (args) => browser('page.back', tabOf(args)),
};

const history: Tool = {
  name: 'history.search',
  summary: serverPrompt('tool.history.search', 1),
  args: '{ "query": "search console", "days": 7, "max": 20 }',
  step: quoting('search history for "{name}"', 'look at what it knows already', 'query'),
  answers: 'content',
  counts: null,
  actionClass: 'read',
  verifier: ONLY_READS,
  lane: 'quiet',
  paths: 'none',
  ...BROWSES,
  run: (args) =>
    browser('history.search', { query: str(args.query), days: num(args.days, 7), max: num(args.max, 20) }),
};

export const tabTools = [open, list, activate, close, navigate, back, history];
