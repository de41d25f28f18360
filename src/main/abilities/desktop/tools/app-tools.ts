// The tools that open, focus, list and close apps, open addresses, and control what is playing.
import { byAction, onAddress, onApp, phraseOf, quoting } from '../../../../shared/agent/step-words.ts';
import { looksLikePath, pathsAmong } from '../../../../shared/agent/tool-facts.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { searchFor, searchForm } from '../../../../shared/language/search.ts';
import { isWebLink } from '../../../../shared/text/web-link.ts';
import { ONLY_READS, unverified } from '../../../agent/reasoning/goal/coverage.ts';
import { asLink, isAddress, opensHarmlessly, SCHEME_TARGET } from '../../../agent/safety/addresses.ts';
import { isExecutable } from '../../../agent/safety/executables.ts';
import { confirmed, unproved, verifiedBy } from '../../../agent/tools/checked.ts';
import { read, str } from '../../../agent/tools/arguments.ts';
import { fail, failed, renderError, succeeded } from '../../../agent/tools/failure.ts';
import {
  type CheckedResult,
  KEEPS_TO_ITSELF,
  type Tool,
  type ToolContext,
  type ToolResult,
} from '../../../agent/tools/tool.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { launchTarget } from '../../../core/win32/launch.ts';
import { refreshApps } from '../apps/app-index.ts';
import { openApp } from '../apps/open-app.ts';
import { webVersionFor } from '../apps/open-plan.ts';
import { openWebVersion } from '../apps/open-web-version.ts';
import { closeApp, focusWindow } from '../apps/windows.ts';
import { isDearNumber } from '../system/dear-numbers.ts';
import {
  describeMedia,
  describeTrack,
  MEDIA_ACTIONS,
  mediaControl,
  mediaStatus,
  type MediaAction,
} from '../system/media-session.ts';

const APP_NAME = { kind: 'string', required: true, describe: 'the name of an app' } as const;
const RUNNING_APP = { name: { ...APP_NAME, aliases: ['app', 'target', 'title', 'window'] } } as const;
const APP_TO_OPEN = {
  name: { ...APP_NAME, aliases: ['target', 'app', 'application', 'program', 'title'] },
} as const;
const FILTER = { filter: { kind: 'string', fallback: '', aliases: ['query', 'name', 'search'] } } as const;
const MEDIA_ACTION = {
  action: {
    kind: 'enum',
    values: MEDIA_ACTIONS,
    required: true,
    aliases: ['command', 'what', 'do', 'name'],
    describe: 'an action',
  },
} as const;
const ADDRESS = {
  url: {
    kind: 'string',
    required: true,
    aliases: ['target', 'link', 'address', 'uri', 'href'],
    describe: 'a web address',
  },
} as const;

/** The same tool, answering with its duration, and with a failure where it would throw. */
export function timed(tool: Tool): Tool {
  return {
    ...tool,
    async run(args, context) {
      const startedAt = Date.now();
      try {
        return { ...(await tool.run(args, context)), durationMs: Date.now() - startedAt };
      } catch (thrown) {
        const durationMs = Date.now() - startedAt;
        const error = fail('INTERNAL', `The tool threw: ${errorMessage(thrown)}`);
        return { ok: false, text: renderError(error, durationMs), error, durationMs };
      }
    },
  };
}

async function close(name: string, signal: AbortSignal): Promise<CheckedResult> {
  const result = await closeApp(name, signal);
  return result.ok ? confirmed(`closed ${result.closed}; its window is gone`) : failed(result.error);
}

async function focus(name: string): Promise<CheckedResult> {
  const result = await focusWindow(name);
  if (!result.ok) return failed(result.error);
  const { process, title } = result.window;
  return confirmed(`focused ${process || name}${title ? ` — ${title}` : ''}`);
}

async function list(filter: string): Promise<ToolResult> {
  const apps = await refreshApps();
  if (apps.length === 0) {
    const hint = 'Try app.open with the name anyway — Windows can often resolve it without the index.';
    return failed(fail('HELPER_UNAVAILABLE', 'The list of installed apps could not be read.', hint));
  }
  const wanted = searchFor(filter);
  const found = apps.filter(({ name }) => wanted.isIn(searchForm(name)));
  if (found.length === 0) return succeeded(`none of the ${apps.length} installed apps match "${filter}"`);
  const lines = found.map(({ name }) => `- ${name}`);
  return succeeded(`${found.length} of ${apps.length} installed apps:\n${lines.join('\n')}`);
}

async function open(name: string, context: ToolContext): Promise<CheckedResult> {
  if (isAddress(name)) {
    const link = asLink(name) ?? name;
    const { ok, target, error } = await launchTarget(link);
    if (!ok) return failed(fail('LAUNCH_FAILED', `Could not open "${name}".`, error));
    return unproved(`opened ${target ?? name}${isWebLink(link) ? ' in the default browser' : ''}`);
  }
  context.progress(said('Opening {name}', { name }));
  const result = await openApp(name, context.signal);
  if (!result.ok) return failed(result.error);
  if (result.via === 'web') return openWebVersion(name, result.web);

  const { app } = result;
  if (result.via === 'already-running')
    return result.cameForward
      ? confirmed(`${app.name} was already running; brought it to the front`)
      : unproved(
          `${app.name} was already running, and its window would not come forward. It may be minimised to the tray or showing a dialog: look with screen.capture.`,
        );
  const { via, window } = result;
  if (window)
    return confirmed(`opened ${app.name} — window "${window.title || '(untitled)'}" is up and focused`);
  const web = webVersionFor(name);
  const advice = web
    ? `Take one screen.capture; if it is still not there, open ${web.url} with tabs.open instead — do not app.focus or wait again.`
    : 'It may be slow to start. Check with app.focus before assuming it is ready.';
  return unproved(`launched ${app.name} (via ${via}), but no window appeared within 10s. ${advice}`);
}

async function controlMedia(action: MediaAction): Promise<CheckedResult> {
  const result = await mediaControl(action);
  if (result.ok) return confirmed(describeMedia(result));
  if (/nothing is playing|no session/i.test(result.error ?? '')) {
    const hint = 'To start something, open the app first (app.open) and then call media.control with "play".';
    return failed(fail('NO_MEDIA_SESSION', 'Nothing is playing on this computer right now.', hint));
  }
  return failed(fail('INTERNAL', `The media control did not work: ${result.error ?? 'no reason given'}.`));
}

/** Most links are opened without a question, so it must not start a program or open a file. */
async function openUrl(url: string): Promise<ToolResult> {
  const link = asLink(url);
  if (!link) {
    const hint = 'Open a program with app.open, and a file or a folder with files.open.';
    return failed(fail('BAD_ARGS', `"${url}" is not a web address or an app's link.`, hint));
  }
  const { ok, target, error, unavailable } = await launchTarget(link);
  if (ok) return succeeded(`opened ${target ?? url}`);
  const scheme = SCHEME_TARGET.exec(link)?.[1] ?? '';
  const hint =
    unavailable || /^https?$/i.test(scheme)
      ? error
      : `Nothing on this machine handles "${scheme}:" links. The app it belongs to is probably not installed — check with app.list.`;
  return failed(fail('LAUNCH_FAILED', `Could not open "${url}".`, hint));
}

/** A program by its path, and a link whose program nobody has named. An installed app by its name is neither. */
function startsUnknown(name: string): boolean {
  if (SCHEME_TARGET.test(name)) return !opensHarmlessly(name);
  return looksLikePath(name) && isExecutable(name);
}

const MEDIA_STEP = byAction('control the music', {
  play: 'start playing',
  pause: 'pause the music',
  toggle: 'play/pause',
  next: 'skip to the next track',
  previous: 'go back a track',
  stop: 'stop playback',
  volumeup: 'turn the volume up',
  volumedown: 'turn the volume down',
  mute: 'mute',
  unmute: 'unmute',
});

const tools: Tool[] = [
  {
    name: 'app.close',
    summary: serverPrompt('tool.app.close', 1),
    args: '{ "name": "Spotify" }',
    step: onApp('close {name}'),
    needs: 'app-control',
    actionClass: 'write',
    lane: 'present',
    paths: 'none',
    ...KEEPS_TO_ITSELF,
    ...verifiedBy('its window is looked for until it has gone', async (args, { signal }) => {
      const given = read(args, RUNNING_APP, 'app.close');
      return given.ok ? close(given.value.name, signal) : failed(given.error);
    }),
  },
  {
    name: 'app.focus',
    summary: serverPrompt('tool.app.focus', 1),
    args: '{ "name": "Chrome" }',
    step: onApp('switch to {name}'),
    needs: 'app-control',
    actionClass: 'write',
    lane: 'present',
    timeoutMs: 30 * SECOND_MS,
    paths: 'none',
    ...KEEPS_TO_ITSELF,
    ...verifiedBy('the window in front is read back', async (args) => {
      const given = read(args, RUNNING_APP, 'app.focus');
      return given.ok ? focus(given.value.name) : failed(given.error);
    }),
  },
  {
    name: 'app.list',
    summary: serverPrompt('tool.app.list', 1),
    args: '{ "filter": "music" } — filter is optional',
    step: quoting('list apps matching "{name}"', 'list installed apps', 'filter'),
    counts: null,
    needs: 'app-control',
    actionClass: 'read',
    verifier: ONLY_READS,
    lane: 'quiet',
    paths: 'none',
    ...KEEPS_TO_ITSELF,
    async run(args) {
      const given = read(args, FILTER, 'app.list');
      return given.ok ? list(given.value.filter) : failed(given.error);
    },
  },
  {
    name: 'app.open',
    summary: serverPrompt('tool.app.open', 2),
    args: '{ "name": "Spotify" }',
    step: onApp('open {name}'),
    needs: 'app-control',
    actionClass: 'write',
    lane: 'present',
    asks(args) {
      const given = read(args, APP_TO_OPEN, 'app.open');
      return given.ok && startsUnknown(given.value.name);
    },
    paths: pathsAmong('name', ...APP_TO_OPEN.name.aliases),
    launches: true,
    ...KEEPS_TO_ITSELF,
    ...verifiedBy('its window is waited for', async (args, context) => {
      const given = read(args, APP_TO_OPEN, 'app.open');
      return given.ok ? open(given.value.name, context) : failed(given.error);
    }),
  },
  {
    name: 'media.control',
    summary: serverPrompt('tool.media.control', 1),
    args: `{ "action": ${MEDIA_ACTIONS.map((action) => `"${action}"`).join(' | ')} }`,
    step: ({ action, command }) => phraseOf(MEDIA_STEP, { action: action ?? command }),
    needs: 'media-session',
    actionClass: 'write',
    lane: 'no-screen-in-background',
    paths: 'none',
    ...KEEPS_TO_ITSELF,
    ...verifiedBy('the media session reports its state afterwards', async (args) => {
      const given = read(args, MEDIA_ACTION, 'media.control');
      return given.ok ? controlMedia(given.value.action) : failed(given.error);
    }),
  },
  {
    name: 'media.status',
    summary: serverPrompt('tool.media.status', 1),
    args: '{}',
    step: 'check what is playing',
    counts: null,
    needs: 'media-session',
    actionClass: 'read',
    verifier: ONLY_READS,
    lane: 'quiet',
    paths: 'none',
    ...KEEPS_TO_ITSELF,
    async run() {
      const session = await mediaStatus();
      if (!session) return succeeded('nothing is playing (or Windows is not reporting a media session)');
      return succeeded(`${session.app} is ${session.status}${describeTrack(session)}`);
    },
  },
  {
    name: 'url.open',
    summary: serverPrompt('tool.url.open', 1),
    args: '{ "url": "https://example.com" }',
    step: (args) => {
      const [, number] = /^tel:(.+)$/i.exec(str(args.url).trim()) ?? [];
      return number
        ? {
            text: isDearNumber(number)
              ? 'ring {name} from this computer, at a number that charges high fees for each call'
              : 'ring {name} from this computer, and pay what that call costs',
            // The sentence has the number, so that the card need not show the address too.
            values: { name: number, url: str(args.url) },
          }
        : phraseOf(onAddress('open {name}', 'url', '(nothing)'), args);
    },
    actionClass: 'read',
    verifier: unverified('the system says only that it took the address, not that the page loaded'),
    lane: 'present',
    asks(args) {
      const given = read(args, ADDRESS, 'url.open');
      return given.ok && !opensHarmlessly(given.value.url, args.acts);
    },
    paths: 'none',
    lock: 'none',
    app: 'browser',
    sends: 'none',
    async run(args) {
      const given = read(args, ADDRESS, 'url.open');
      return given.ok ? openUrl(given.value.url) : failed(given.error);
    },
  },
];

export const windowsToolSpecs: readonly Tool[] = tools.map(timed);
