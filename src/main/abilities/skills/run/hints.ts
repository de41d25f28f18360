// Tells a run what it is about, before its first call to the model.
import { writesToSomebody } from '../../../agent/loop/prompt/capability/reach.ts';
import { connectedServicesFor } from '../../../agent/loop/prompt/capability/services.ts';
import type { RunSession } from '../../../agent/loop/session.ts';
import { isWindows } from '../../../core/machine/os.ts';
import { MAX_HINTS, skillHints, withRole, withServiceTags } from '../tags/skill-hints.ts';

/** Some procedures are for Windows only. */
const ON_WINDOWS = 'os.windows';

export function briefHints({ briefing, facts, settings, task }: RunSession): void {
  const { about } = task;
  const services = connectedServicesFor(about);
  const focused = skillHints(about, { focusProcess: facts.focus?.process });
  const named = withServiceTags(focused, services);
  // What the procedure for mail tells is how one is written.
  const hints = withRole(
    writesToSomebody(about) ? named : named.filter((tag) => tag !== 'mail'),
    settings.role,
  );
  briefing.hints = isWindows() ? [ON_WINDOWS, ...hints].slice(0, MAX_HINTS) : hints;
  // The planner's route goes by what the request names, whatever happens to be in front.
  briefing.taskTags = withServiceTags(skillHints(about), services);
}
