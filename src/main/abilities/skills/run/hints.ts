// Tells a run what it is about, before its first call to the model.
import { connectedServicesFor } from '../../../agent/loop/prompt/capability/services.ts';
import type { RunSession } from '../../../agent/loop/session.ts';
import { skillHints, withRole, withServiceTags } from '../tags/skill-hints.ts';

export function briefHints({ briefing, facts, settings, task: { task } }: RunSession): void {
  const services = connectedServicesFor(task);
  const focused = skillHints(task, { focusProcess: facts.focus?.process });
  briefing.hints = withRole(withServiceTags(focused, services), settings.role);
  // The planner's route goes by what the request names, whatever happens to be in front.
  briefing.taskTags = withServiceTags(skillHints(task), services);
}
