// Whether a call still goes on. Pure, so that every rule can be tested as a row.
import { HELPER_BROWSERS } from '../../../abilities/desktop/apps/browsers.ts';
import type { DetectedCall } from './detect-call.ts';
import type { Look } from './look.ts';
import { CALL_PROGRAMS, platformOfWindow } from './sites.ts';
import { tidyTitle } from './titles.ts';

/**
 * "over": its page or program says so. "gone": its window is closed, and nothing else tells. "unsure": nothing could be
 * asked, or nothing proves that it goes on.
 */
export type Standing = 'on' | 'unsure' | 'gone' | 'over';

function standingOfTab({ tabId, browser, code, hwnd }: DetectedCall, seen: Look): Standing {
  const isItsBrowser = !browser || !seen.browser || browser === seen.browser;
  if (seen.tabs && isItsBrowser) {
    const tab = seen.tabs.find((each) => each.tabId === tabId);
    const isAnotherCall = tab?.code && code && tab.code !== code;
    if (!tab || isAnotherCall || tab.state === 'left' || tab.state === 'lobby') return 'over';
    return tab.state === 'in-call' ? 'on' : 'unsure';
  }
  const isClosed =
    hwnd !== null && seen.seesAllWindows && !seen.windows.some((window) => window.hwnd === hwnd);
  return isClosed ? 'gone' : 'unsure';
}

function standingOfWindow(call: DetectedCall, { windows, seesAllWindows, microphone }: Look): Standing {
  const isOfCall = (title: string) => platformOfWindow(title) === call.platform;
  const own = windows.find(({ hwnd }) => hwnd === call.hwnd);
  // A program may show its call in another window than before.
  if (windows.some(({ title }) => isOfCall(title))) return 'on';
  if (!own) return !seesAllWindows ? 'unsure' : microphone ? 'over' : 'gone';
  const isRetitled = tidyTitle(own.title, call.platform) !== call.title;
  return isRetitled && microphone ? 'over' : 'unsure';
}

function holdsMicrophone(call: DetectedCall, { microphone, windows }: Look): boolean {
  if (!microphone) return false;
  if (call.tabId !== null) return HELPER_BROWSERS.some((name) => microphone.has(name));
  const process = windows.find(({ hwnd }) => hwnd === call.hwnd)?.process.toLowerCase();
  const programs = CALL_PROGRAMS.find(([platform]) => platform === call.platform)?.[1] ?? [];
  return [process ?? '', ...programs].some((name) => microphone.has(name));
}

export function standingOf(call: DetectedCall, seen: Look): Standing {
  const isInTab = call.tabId !== null;
  const standing = isInTab ? standingOfTab(call, seen) : standingOfWindow(call, seen);
  // A browser may use it for something else than a call that its page calls over.
  if (isInTab && standing === 'over') return standing;
  return holdsMicrophone(call, seen) ? 'on' : standing;
}
