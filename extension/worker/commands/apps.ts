// Asks the web app in a tab for its state and for operations of its own.
import { asRecord, asString, type UnknownRecord } from '../../../src/shared/basics/records.ts';
import { Page } from '../frames.ts';
import { aboutTab, poll, tabFor } from '../tabs.ts';

/** For the site to ask whether that is really meant, and for the app to show what was done. */
const QUESTION_MS = 1500;
const EFFECT_MS = 5000;

/** An app without an integration answers with neither. */
export async function appState(params: UnknownRecord) {
  const page = await Page.topOf(await tabFor(params));
  const app = await page.ask(page.top, 'appState');
  const wanted = asString(params.integration);
  return { url: aboutTab(page.tab).url, ...(app && (!wanted || app.integration === wanted) ? app : {}) };
}

/** Undefined while the tab is between two pages. */
async function stateNow(tabId: number) {
  const page = await Page.topOf(await tabFor({ tabId })).catch(() => null);
  return (await page?.ask(page.top, 'appState').catch(() => null))?.state;
}

/** Answers with the state once it shows something new, or as it still is when nothing has happened. */
export async function appOperation({ integration, operation, args }: UnknownRecord) {
  const page = await Page.topOf(await tabFor({}));
  const { id } = page.tab;
  const wanted = {
    integration: asString(integration),
    operation: asString(operation),
    args: asRecord(args),
  };
  const before = JSON.stringify(await stateNow(id));
  const { acts, mayAsk } = await page.ask(page.top, 'appOperation', wanted);
  if (mayAsk)
    await poll(QUESTION_MS, () => page.ask(page.top, 'appConfirm', wanted.operation).catch(() => true));
  let state = await stateNow(id);
  if (acts)
    await poll(EFFECT_MS, async () => {
      state = (await stateNow(id)) ?? state;
      return JSON.stringify(state) !== before;
    });
  return { state: state ?? {} };
}
