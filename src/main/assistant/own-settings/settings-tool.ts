// dorvane.settings: reading and changing preferences, undoing the last change, and what may be asked of the account.
import { isDeepStrictEqual } from 'node:util';
import type { StepPhrase, StepText } from '../../../shared/agent/step-texts.ts';
import { errorMessage } from '../../../shared/basics/errors.ts';
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import { fillPlaceholders } from '../../../shared/language/said.ts';
import { exportMyData } from '../../core/account/handlers/account.ts';
import { getSettings } from '../../core/store/settings.ts';
import { applySettingsChange } from '../../core/store/settings-effects.ts';
import { openDorvanePage } from '../../core/windows/main-window.ts';
import { confirmed } from '../../agent/tools/checked.ts';
import { str } from '../../agent/tools/arguments.ts';
import { failed, succeeded } from '../../agent/tools/failure.ts';
import type { ToolContext, ToolResult } from '../../agent/tools/tool.ts';
import { describeSettings, findSetting } from './catalogue/catalogue.ts';
import type { SettingEntry } from './catalogue/entry.ts';
import type { SettingValue } from '../../../shared/settings/setting.ts';
import { logChange } from './changes/change-log.ts';
import { planChange, type SettingChange } from './changes/plan.ts';
import { patchToPutBack, replacedBetween } from './changes/replaced.ts';
import { lastChange, recordChange, restoreChange, takeLastChange } from './changes/undo-stack.ts';
import { accountIntent } from './intents/account.ts';
import { badArguments } from './lists/list-tool.ts';

const ACCOUNT_PANE = '/settings/account';

function refused(why: string): ToolResult {
  return failed({ code: 'REFUSED', message: why });
}

function read(name: unknown): ToolResult {
  if (!str(name)) return succeeded(describeSettings(getSettings()));
  const found = findSetting(name);
  return found.ok ? succeeded(describeSettings(getSettings(), [found.setting])) : failed(found.error);
}

/** What the agent may do after a change that it may not do now. */
function allowedBy({ guard }: SettingEntry, after: SettingValue, before: SettingValue): StepText | undefined {
  if (!guard?.loosens(after, before)) return undefined;
  return typeof guard.allows === 'function' ? guard.allows(after) : guard.allows;
}

function makeChange(
  { setting, before, after, patch, sentence }: SettingChange,
  runId: string | undefined,
): ToolResult {
  const { id, label, show } = setting;
  const earlier = getSettings();
  const stored = setting.read(applySettingsChange(patch));
  if (!isDeepStrictEqual(stored, after)) {
    logChange(runId, { setting: id, asked: after, stored, ok: false });
    return failed(`${label} was written but reads back as ${show(stored)}, not ${show(after)}.`);
  }
  const replaced = replacedBetween(earlier, getSettings());
  const putBack = () => {
    const settings = applySettingsChange(patchToPutBack(replaced, getSettings()));
    return `Undone: ${label} is back to ${show(setting.read(settings))}.`;
  };
  recordChange(sentence, putBack, allowedBy(setting, before, after));
  logChange(runId, { setting: id, from: before, to: stored, ok: true });
  return { ...confirmed(sentence), value: { control: label, value: show(stored) } };
}

function set({ setting, value }: UnknownRecord, { runId }: ToolContext): ToolResult {
  const plan = planChange(getSettings(), setting, value);
  if (!plan.ok) return refused(plan.error);
  return plan.change.changes ? makeChange(plan.change, runId) : succeeded(plan.change.sentence);
}

function undoLast({ runId }: ToolContext): ToolResult {
  const entry = takeLastChange();
  if (!entry) return failed("there is no change of Dorvane's to undo.");
  try {
    const sentence = entry.putBack();
    logChange(runId, { undo: entry.summary });
    return confirmed(sentence);
  } catch (error) {
    restoreChange(entry);
    return failed(`could not undo "${entry.summary}" — ${errorMessage(error)}`);
  }
}

function showDeleteButton({ runId }: ToolContext): ToolResult {
  openDorvanePage(ACCOUNT_PANE);
  logChange(runId, { account: 'delete-account', done: false, opened: ACCOUNT_PANE });
  return succeeded(
    'Deleting the account is not something done for the user. Opened Settings → Account, where the Delete button is — they press it themselves.',
  );
}

function notAskedFor(what: string): ToolResult {
  return refused(
    `${what} happens only when the user asks for exactly that in this request, and they did not. Do not do it; do not ask them about it unless it is what they want.`,
  );
}

function refuseToSignOut({ runId, userWords = '' }: ToolContext): ToolResult {
  if (!accountIntent(userWords, 'signout')) return notAskedFor('Signing out');
  logChange(runId, { account: 'signout', done: false });
  return refused(
    'signing out is not something the agent does. Tell the user so plainly: they can sign out themselves in Settings → Account. If they want the account gone, Delete account is there too.',
  );
}

async function exportData({ runId, userWords = '' }: ToolContext): Promise<ToolResult> {
  if (!accountIntent(userWords, 'export')) return notAskedFor('Exporting data');
  const result = await exportMyData();
  const message = fillPlaceholders(result.message);
  logChange(runId, { account: 'export', done: result.ok, folder: result.ok ? result.folder : null });
  return result.ok
    ? succeeded(`Exported the user's Dorvane data to ${result.folder}, and opened the folder. ${message}`)
    : failed(`the export did not finish — ${message}`);
}

function actionOf({ action, setting }: UnknownRecord): string {
  return str(action).trim().toLowerCase() || (str(setting) ? 'set' : 'read');
}

/** What a call sets, and to what. Undefined for any other, and for what is no setting. */
export function settingStep(args: UnknownRecord): StepPhrase | undefined {
  const plan = actionOf(args) === 'set' ? planChange(getSettings(), args.setting, args.value) : null;
  if (!plan?.ok) return undefined;
  const { setting, after } = plan.change;
  return {
    text: 'change the setting "{name}" to “{value}”',
    values: { name: setting.label, value: setting.show(after) },
  };
}

export const changesSetting = (args: UnknownRecord) => ['set', 'undo'].includes(actionOf(args));

/** Whoever misleads the agent would first have it ask less. */
export function loosenedBy(args: UnknownRecord): StepText | undefined {
  const action = actionOf(args);
  if (action === 'undo') return lastChange()?.allows;
  const plan = action === 'set' ? planChange(getSettings(), args.setting, args.value) : null;
  return plan?.ok && plan.change.changes
    ? allowedBy(plan.change.setting, plan.change.after, plan.change.before)
    : undefined;
}

export function settingsCallAsks(args: UnknownRecord): boolean {
  return actionOf(args) === 'export' || loosenedBy(args) !== undefined;
}

export async function changeSettings(args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  switch (actionOf(args)) {
    case 'read':
      return read(args.setting);
    case 'set':
      return set(args, context);
    case 'undo':
      return undoLast(context);
    case 'signout':
    case 'sign-out':
      return refuseToSignOut(context);
    case 'export':
      return exportData(context);
    case 'delete-account':
      return showDeleteButton(context);
    default:
      return badArguments('action is "read", "set" or "undo".');
  }
}
