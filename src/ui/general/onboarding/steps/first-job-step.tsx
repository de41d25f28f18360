// The agent's first job: the user picks a demo and watches it until it is proved.
import { CloudSun, FileText, Luggage, Sparkles, type LucideIcon } from 'lucide-react';
import { useEffect, useState } from 'react';
import { type AgentRun, type RunStep, stepText } from '../../../../shared/agent/run.ts';
import { asksBeforeSending } from '../../../../shared/agent/safety/approval-levels.ts';
import { DEMO_JOBS, type DemoRefusal } from '../../../../shared/onboarding/demo-jobs.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { Badge } from '../../../kit/controls/chips.tsx';
import { OptionCard } from '../../../kit/controls/choices.tsx';
import { useAction } from '../../../kit/data/use-action.ts';
import { useWhatWorks } from '../../../kit/data/what-works.tsx';
import { useTranslate, useUiLanguage } from '../../../kit/language/language-provider.tsx';
import { TemplateText } from '../../../kit/language/template-text.tsx';
import { IconTile } from '../../../kit/layout/card.tsx';
import { showWhole } from '../../../kit/layout/show-whole.ts';
import { Row, Stack } from '../../../kit/layout/stack.tsx';
import { Spinner } from '../../../kit/status/progress.tsx';
import { Notice } from '../../../kit/status/states.tsx';
import { LanguageModelNotice } from '../../../agent/providers/provider-notices.tsx';
import { BrowserNotice } from '../../integrations/helper/browser-notice.tsx';
import type { OnboardingTexts } from '../texts/english.ts';
import { demoOutcome, followDemo, type DemoWatch } from './demo-run.ts';
import { SignInFirst } from './sign-in-first.tsx';
import { DoneLine, StepHeading, Tick, type StepProps } from './step-parts.tsx';
import styles from './steps.module.css';
import { useMoveOn } from './use-move-on.ts';

type JobTexts = OnboardingTexts['job'];

const STEPS_SHOWN = 8;
const DEMO_ICONS: Partial<Record<string, LucideIcon>> = { note: FileText, list: Luggage, weather: CloudSun };

/** The program starts each job once while it runs, so this outlives the step. */
let startedJobs: readonly string[] = [];

function useDemoJobs() {
  const [watch, setWatch] = useState<DemoWatch | null>(null);
  const [started, setStarted] = useState(startedJobs);
  const [refusal, setRefusal] = useState<DemoRefusal | null>(null);

  // Listens from the start: a run that fails at once may be over before a later subscription is in place.
  useEffect(() => dorvane.agent.onDesk(({ runs }) => setWatch((held) => held && followDemo(held, runs))), []);

  const start = useAction(async (demoId: string) => {
    const { runs } = await dorvane.agent.desk().catch(() => ({ runs: [] }));
    setRefusal(null);
    setWatch({ demoId, known: new Set(runs.map(({ id }) => id)) });
    const refused = await dorvane.agent.startDemo(demoId).catch(() => 'busy' as const);
    if (!refused || refused === 'already-ran') {
      startedJobs = [...startedJobs, demoId];
      setStarted(startedJobs);
    }
    if (refused) setWatch(null);
    setRefusal(refused);
  });

  return { watch, started, refusal, start };
}

export function FirstJobStep({ texts: { job: texts, signInFirst }, gate, settings, ...signals }: StepProps) {
  const t = useTranslate();
  const { watch, started, refusal, start } = useDemoJobs();
  const { code } = useUiLanguage();
  const { agentWorks, noKeys } = useWhatWorks();
  const outcome = watch && demoOutcome(watch.run);
  const running = outcome === 'running' ? watch?.demoId : undefined;
  useMoveOn('job', outcome === 'proved', signals);
  if (!gate.open) return <SignInFirst gate={gate} why={signInFirst} />;
  return (
    <>
      <StepHeading title={texts.title} lede={asksBeforeSending(settings) ? texts.lede : texts.ledeSends} />
      {!running && <LanguageModelNotice />}
      {!running && noKeys && <BrowserNotice />}
      <Stack gap={2}>
        {DEMO_JOBS.map(({ id, label, task }) => (
          <OptionCard
            key={id}
            className={styles.demo}
            icon={<IconTile icon={DEMO_ICONS[id] ?? Sparkles} tone={id === running ? 'accent' : 'neutral'} />}
            title={t(label)}
            description={id !== running && started.includes(id) ? texts.alreadyRan : task[code]}
            selected={id === running}
            disabled={!agentWorks || start.busy || running !== undefined || started.includes(id)}
            onSelect={() => start.run(id)}
          />
        ))}
      </Stack>
      {refusal && refusal !== 'already-ran' && <Notice>{texts.busy}</Notice>}
      {watch && <DemoProgress run={watch.run} texts={texts} />}
    </>
  );
}

function DemoProgress({ run, texts }: { run: AgentRun | undefined; texts: JobTexts }) {
  const t = useTranslate();
  const stop = useAction((id: string) => dorvane.agent.cancel(id));
  const outcome = demoOutcome(run);
  const steps = run?.steps ?? [];
  return (
    <Stack>
      {steps.length > 0 && (
        <ol className={styles.stages}>
          {steps.slice(-STEPS_SHOWN).map((step, index) => (
            <RunStepLine key={index} step={step} texts={texts} />
          ))}
        </ol>
      )}
      <div key={`${outcome} ${steps.length}`} ref={showWhole}>
        {outcome === 'running' && (
          <Row gap={3} justify="space-between">
            <Row role="status" gap={3}>
              <Spinner size={20} />
              {texts.watching}
            </Row>
            {run && (
              <Button size="sm" onClick={() => stop.run(run.id)}>
                {texts.stop}
              </Button>
            )}
          </Row>
        )}
        {outcome === 'proved' && <DoneLine>{texts.proved}</DoneLine>}
        {outcome === 'notProved' && <Notice>{texts.notProved}</Notice>}
        {outcome === 'stopped' && <Notice>{texts.stopped}</Notice>}
        {outcome === 'failed' && (
          <Notice tone="warning">
            <TemplateText text={texts.failed} slots={{ error: <bdi>{t(run?.error ?? '')}</bdi> }} />
          </Notice>
        )}
      </div>
    </Stack>
  );
}

function RunStepLine({ step, texts }: { step: RunStep; texts: JobTexts }) {
  const t = useTranslate();
  const { ok, proof } = step;
  const tags = { proved: texts.verified, changed: texts.changed, accepted: texts.accepted };
  return (
    <li data-failed={!ok}>
      <Tick on={ok} />
      <span>
        <bdi>{stepText(step, t)}</bdi>
      </span>
      {/* A step that only looked has nothing to prove. */}
      {ok && proof && <Badge tone={proof === 'proved' ? 'success' : 'neutral'}>{tags[proof]}</Badge>}
    </li>
  );
}
