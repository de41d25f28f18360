// The slow questions of set-up, asked together, and what follows from the answers about the machine.
import type { UnreachableSurface } from '../../../../shared/agent/run.ts';
import { joined, said } from '../../../../shared/language/said.ts';
import { providersNow } from '../../../core/account/local-api/providers-now.ts';
import { logger } from '../../../core/log/logger.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import { WITHOUT_EYES } from '../../model/failures.ts';
import { visionHealth } from '../../model/routes.ts';
import { startTogether, startupSummary } from '../../model/start-up/probes.ts';
import { describeJudgement, judge, type Judgement } from '../../reasoning/triage/judge.ts';
import { resolveLocally } from '../../reasoning/triage/resolver.ts';
import { prepareDesktop } from '../../tools/surfaces/desktop.ts';
import { canActOnAnything, type Readiness, readinessSummary } from '../../tools/surfaces/readiness.ts';
import { askWord } from '../ask-word.ts';
import { publish } from '../channels.ts';
import { endedBy, type Ending } from '../flow.ts';
import { servicesLink } from '../links.ts';
import type { RunSession } from '../session.ts';
import { findOpenTabs } from './browser-tabs.ts';

const log = logger('agent');

const NO_MODEL_SET = said('No language model is set. Choose one in Settings, then Agent.');

async function judgeRequest(run: RunSession): Promise<Judgement | null> {
  const { about, resume, unattended, signal, follows, checkpoints } = run.task;
  if (resume) return null;
  // A job has planned its runs already, so the rules are enough to place one.
  const ofJob = checkpoints === null;
  // The question would hold the words alone, and a follow-up says little without its conversation.
  const ask =
    FLAGS.judge && !ofJob && !follows ? (question: string) => askWord(run, 'judge', question) : undefined;
  return judge(about, { ask, unattended, signal, followUp: follows !== null });
}

async function refreshConnections({ task }: RunSession): Promise<void> {
  const needsNoModel = FLAGS.resolver && !task.resume && resolveLocally(task.task) !== null;
  if (!needsNoModel) await servicesLink.current?.freshIntegrationStatus();
}

/** Only the desktop's probe has no fallback: when that one fails, so does the run. */
export async function probe(run: RunSession): Promise<void> {
  const probed = await startTogether({
    desktop: { run: prepareDesktop },
    tabs: { run: () => findOpenTabs(run), fallback: undefined },
    connections: { run: () => refreshConnections(run), fallback: undefined },
    judge: { run: () => judgeRequest(run), fallback: null },
  });
  log.info(`start-up — ${startupSummary(probed)}`);
  run.facts = probed.values.desktop.facts;
  run.readiness = probed.values.desktop.readiness;
  run.judgement = probed.values.judge;
  if (run.judgement) log.info(describeJudgement(run.judgement));
}

/** What nobody expects here is no trouble of the run's. */
function unreachableSurfaces({ surfaces }: Readiness): UnreachableSurface[] {
  return surfaces.flatMap(({ label, state, reason, isMissing }) =>
    state === 'unavailable' && !isMissing ? { label, state, reason: reason ?? '' } : [],
  );
}

export function showSurfaces(run: RunSession): void {
  log.info(`surfaces — ${readinessSummary(run.readiness)}`);
  publish(run, { surfaces: unreachableSurfaces(run.readiness) });
}

/** Tells the person what the run has to work with, and ends it when that is nothing. */
export function surveySurfaces(run: RunSession): Ending | null {
  const { readiness } = run;
  showSurfaces(run);
  const vision = run.task.screen ? visionHealth() : null;
  if (vision && !vision.ok) {
    log.info(`Starting without eyes — ${vision.reason}`);
    publish(run, { status: WITHOUT_EYES });
  }

  if (!canActOnAnything(readiness)) {
    // Connecting the browser would not be enough.
    if (providersNow()?.language === null) return endedBy(NO_MODEL_SET);
    // The log has the other reasons. Of all the ways, the browser is the one that the person can open.
    return endedBy(
      joined(
        [
          said('I cannot act on this computer right now. Nothing I could try would work, so I have stopped.'),
          ...readiness.surfaces.map(({ plainly }) => plainly),
          said('Connect your browser on the Integrations page, then ask me again.'),
        ],
        ' ',
      ),
    );
  }

  return null;
}
