// The plain pair of app tools that stands in for the Windows app family while the winTools flag is off.
import { onApp } from '../../../../shared/agent/step-words.ts';
import { pathsAmong } from '../../../../shared/agent/tool-facts.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { HELPER_DOWN_MESSAGE } from '../../../core/win32/helper.ts';
import { focusApp, launchTarget } from '../../../core/win32/launch.ts';
import { unverified } from '../../reasoning/goal/coverage.ts';
import { opensHarmlessly, SCHEME_TARGET } from '../../safety/addresses.ts';
import { isExecutable } from '../../safety/executables.ts';
import { str } from '../arguments.ts';
import { failed } from '../failure.ts';
import { KEEPS_TO_ITSELF, type Tool } from '../tool.ts';

const focus: Tool = {
  name: 'app.focus',
  summary: serverPrompt('tool.app.focus.v2', 1),
  args: '{ "name": "Chrome" }',
  step: onApp('switch to {name}'),
  needs: 'app-control',
  actionClass: 'write',
  verifier: unverified('Windows accepted the request, but the window in front was not read back'),
  lane: 'present',
  timeoutMs: 30 * SECOND_MS,
  paths: 'none',
  ...KEEPS_TO_ITSELF,
  async run(args) {
    const name = str(args.name).trim();
    const { ok, running, title, unavailable } = await focusApp(name);
    if (ok) return { ok, text: `focused ${title || name}` };
    if (unavailable) {
      return failed(
        `${HELPER_DOWN_MESSAGE}. Do not retry this or try another app — nothing on the desktop will work until it is fixed.`,
      );
    }
    const why = running ? 'it is running but would not come forward' : 'it is not running; use app.open';
    return failed(`could not focus "${name}" — ${why}`);
  },
};

const open: Tool = {
  name: 'app.open',
  summary: serverPrompt('tool.app.open.v2', 1),
  args: '{ "target": "Notepad" | "https://…", "args": "optional command line" }',
  step: onApp('open {name}'),
  needs: 'app-control',
  actionClass: 'write',
  verifier: unverified('it was started, but nothing waited for its window'),
  lane: 'present',
  /** With a command line, any program does whatever that says. */
  asks(args) {
    const target = str(args.target).trim();
    const startsUnknown = SCHEME_TARGET.test(target) ? !opensHarmlessly(target) : isExecutable(target);
    return startsUnknown || str(args.args).trim() !== '';
  },
  paths: pathsAmong('target'),
  launches: true,
  ...KEEPS_TO_ITSELF,
  async run(args) {
    const asked = str(args.target).trim();
    const { ok, target, via, error } = await launchTarget(asked, str(args.args));
    if (!ok) return failed(error || `could not launch "${asked}"`);
    return { ok, text: `launched ${target || asked}${via ? ` (via ${via})` : ''}` };
  },
};

export const olderAppTools: readonly Tool[] = [focus, open];
