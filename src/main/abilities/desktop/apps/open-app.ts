// Opens an app by name: brings it forward, starts it, or hands back its web version for the caller to open.
import { focusApp, launchTarget } from '../../../core/win32/launch.ts';
import { refreshApps, registeredPrograms } from './app-index.ts';
import { noteLaunch } from './launches.ts';
import { isFolderWindow, type AppEntry } from './names.ts';
import { bareName, planOpen, webVersionFor } from './open-plan.ts';
import type { WebVersion } from './web-versions.ts';
import {
  findWindow,
  NO_APP_NAME,
  refused,
  waitForWindow,
  WITHOUT_HELPER,
  type Refused,
  type WindowRef,
} from './windows.ts';

type LaunchWay = 'shell-target' | 'protocol' | 'name';

export interface WebInstead extends WebVersion {
  reason: 'asked-for-web' | 'not-installed' | 'would-not-start';
}

export type OpenAppResult =
  | { ok: true; via: 'already-running'; app: AppEntry; cameForward: boolean }
  /** `window` is null when none showed in time. */
  | { ok: true; via: LaunchWay; app: AppEntry; window: WindowRef | null }
  | { ok: true; via: 'web'; web: WebInstead }
  | Refused;

const processHintOf = (app: AppEntry) => app.process ?? app.name;

function onTheWeb(web: WebVersion, reason: WebInstead['reason']): OpenAppResult {
  return { ok: true, via: 'web', web: { ...web, reason } };
}

function notFound(name: string, [closest, ...others]: string[], web: WebVersion | null): Refused {
  const also = others.length > 0 ? ` (also: ${others.join(', ')})` : '';
  const guess = closest
    ? `Closest match: ${closest}${also}. If none of those is right, it is not installed.`
    : 'It is not installed on this machine.';
  const next = web
    ? `Its web version is ${web.url} (tabs.open).`
    : 'Offer the web version instead of trying again.';
  return refused(
    'APP_NOT_FOUND',
    `No installed app matches "${name}", and nothing by that name is running.`,
    `${guess} ${next}`,
  );
}

async function launch(request: string, app: AppEntry, signal?: AbortSignal): Promise<OpenAppResult> {
  const attempts: [LaunchWay, string | undefined][] = [
    ['shell-target', app.target],
    ['protocol', app.protocol && `${app.protocol}:`],
    ['name', app.name],
  ];
  let lastError = '';
  for (const [via, target] of attempts) {
    if (!target) continue;
    if (signal?.aborted) return refused('CANCELLED', 'The run was cancelled.');
    const { ok, error, unavailable } = await launchTarget(target);
    if (ok) {
      for (const name of [request, app.name]) noteLaunch(name, processHintOf(app));
      return { ok, via, app, window: await waitForWindow(app.name, processHintOf(app), undefined, signal) };
    }
    lastError = error ?? `could not launch ${target}`;
    if (unavailable) {
      return refused('HELPER_UNAVAILABLE', `"${app.name}" could not be opened: ${lastError}`, WITHOUT_HELPER);
    }
  }
  const web = webVersionFor(request);
  if (web) return onTheWeb(web, 'would-not-start');
  return refused('LAUNCH_FAILED', `"${app.name}" would not start.`, `Windows said: ${lastError}`);
}

export async function openApp(wanted: string, signal?: AbortSignal): Promise<OpenAppResult> {
  const request = wanted.trim();
  if (!request) return NO_APP_NAME;
  const plan = planOpen(request, [...(await refreshApps()), ...registeredPrograms()]);
  if (plan.route === 'web' && plan.reason === 'asked-for-web') return onTheWeb(plan.web, plan.reason);

  // Whatever the index says, it may be running.
  const app: AppEntry =
    plan.route === 'desktop' ? plan.entry : { name: bareName(request) || request, source: 'builtin' };
  const hint = processHintOf(app);
  const { window } = await findWindow(hint);
  if (window && !isFolderWindow(window, request)) {
    const { ok: cameForward } = await focusApp(hint);
    return { ok: true, via: 'already-running', app, cameForward };
  }

  if (plan.route === 'web') return onTheWeb(plan.web, plan.reason);
  if (plan.route === 'missing') return notFound(request, plan.suggestions, plan.web);
  return launch(request, app, signal);
}
