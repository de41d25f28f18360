// Recognises a request about Dorvane itself, without a model. It runs several times for every request, so each test
// begins with plain words, and no pattern can go back and forth over a long text.
import { withoutQuestions } from '../../../../shared/agent/answered-task.ts';
import type { AppIntent } from '../../../agent/reasoning/triage/slots.ts';
import { UNDO_WINDOW_MS, undoMeantAt } from '../changes/undo-stack.ts';
import { isSettingsName } from '../catalogue/catalogue.ts';
import { memoryEditIntent } from './memory-edit.ts';
import { listPatterns, requestPatterns, settingPatterns } from './patterns.ts';

const MAX_CHARS = 300;

/** Which of the user's lists a request is about. */
function listNamed(text: string): string | null {
  const is = listPatterns();
  // Most requests name none of them.
  if (!is.listWord.test(text)) return null;
  if (is.changesDictionary.test(text) || is.showsDictionary.test(text)) return 'the dictionary';
  if (is.commands.test(text)) return 'voice shortcuts';
  if (is.snippets.test(text) && !is.code.test(text)) return 'snippets';
  const isMemory =
    is.forgets.test(text) || is.remembers.test(text) || is.forgetsThat.test(text) || memoryEditIntent(text);
  return isMemory ? 'memory' : null;
}

/** Whether all that a request does is to turn one of the settings on or off. */
function switchesSetting(text: string): boolean {
  const is = settingPatterns();
  const request = text.replace(/[.!?]+$/, '');
  const [, named, between] = is.switches.exec(request) ?? [];
  if (named ?? between) return isSettingsName(named ?? between ?? '');
  const [, verb = '', rest = ''] = is.startsOrStops.exec(request) ?? [];
  // "Keeping", "using" and "putting".
  const verbs = [verb, `${verb}e`, verb.replace(/(.)\1$/, '$1')];
  return verb !== '' && verbs.some((form) => isSettingsName(form + rest));
}

function settingMeant(text: string): string | null {
  const is = settingPatterns();
  if (is.addressed.test(text)) return 'Dorvane spoken to as "you"';
  if (is.quality.test(text)) return 'how dictation behaves';
  if (is.appLanguage.test(text)) return 'the app language';
  if (!is.changeVerb.test(text)) return null;
  if (is.programNoun.test(text)) return 'a Dorvane setting';
  if (is.sounds.test(text)) return "Dorvane's sounds";
  return is.startsOrAsks.test(text) ? 'how Dorvane starts or asks' : null;
}

/** `lastChangeAt` is when the agent last changed something of Dorvane's, unless it has done something else since. */
export function dorvaneIntent(
  text: string,
  { now = Date.now(), lastChangeAt = undoMeantAt() }: { now?: number; lastChangeAt?: number } = {},
): AppIntent | null {
  // A request that goes on after a question is still about the same.
  const given = withoutQuestions(text).trim();
  if (given.length > MAX_CHARS) return null;
  const is = requestPatterns();
  const request = given.replace(is.leadIn, '').replace(is.leadOut, '').trim();
  if (!request) return null;

  if (is.undo.test(request)) {
    const isRecent = lastChangeAt !== undefined && now - lastChangeAt <= UNDO_WINDOW_MS;
    return isRecent ? { kind: 'undo', why: 'undo, straight after a Dorvane change' } : null;
  }
  if (is.accountWhole.test(request) || is.accountWithin.test(request))
    return { kind: 'account', why: 'signing out, deleting the account or exporting data' };
  if (switchesSetting(request)) return { kind: 'settings', why: 'a setting by its name' };
  if (is.howMuchItAsks.test(request)) return { kind: 'settings', why: 'how much the agent asks' };
  const isOutward = is.outward.test(request);
  if (is.asksHow.test(request) && is.helpSubject.test(request) && !isOutward)
    return { kind: 'help', why: 'a how-do-I question about Dorvane' };
  const list = listNamed(request);
  if (list) return { kind: 'lists', why: list };
  if (is.opens.test(request) && is.ownPages.test(request)) return { kind: 'open', why: 'a Dorvane page' };
  const setting = isOutward ? null : settingMeant(request);
  return setting ? { kind: 'settings', why: setting } : null;
}
