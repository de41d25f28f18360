// Which of the runs on the desk the overlay follows, and what it shows of it.
import type { AgentDesk, AgentPhase, AgentRun } from '../agent/run.ts';
import type { Point } from '../geometry/rect.ts';
import { joined, type Sayable } from '../language/said.ts';
import { emptyOverlayState, type OverlayPhase, type OverlayState } from './state.ts';

const OVERLAY_PHASES: Partial<Record<AgentPhase, OverlayPhase>> = {
  acting: 'working',
  thinking: 'working',
  waiting: 'waiting',
  confirm: 'needsYou',
  ask: 'needsYou',
  done: 'done',
};

const URGENCY: Record<OverlayPhase, number> = { needsYou: 3, working: 2, waiting: 2, done: 1, hidden: 0 };

function overlayPhaseForRun(phase: AgentPhase): OverlayPhase {
  return OVERLAY_PHASES[phase] ?? 'hidden';
}

/** The most urgent run; of equals, the one that the desk lists first. */
function foregroundRun({ runs }: AgentDesk): AgentRun | null {
  const urgencyOf = (run: AgentRun) => URGENCY[overlayPhaseForRun(run.phase)];
  return runs.toSorted((one, other) => urgencyOf(other) - urgencyOf(one))[0] ?? null;
}

/** A question is the model's, so a page must not look it up. */
function askedBy({ question, confirm }: AgentRun): Sayable | undefined {
  return question ? joined([question]) : (confirm?.said?.title ?? confirm?.title);
}

export function overlayForDesk(desk: AgentDesk, { pen = null }: { pen?: Point | null } = {}): OverlayState {
  const run = foregroundRun(desk);
  const phase = run ? overlayPhaseForRun(run.phase) : 'hidden';
  if (!run || phase === 'hidden') return emptyOverlayState();
  const asked = phase === 'needsYou' && askedBy(run);
  return { phase, label: asked || run.status, pen: phase === 'done' ? null : pen };
}
