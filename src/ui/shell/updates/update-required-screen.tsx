// Takes the whole main window while an update is mandatory.
import { isolatedVersion } from '../../../shared/settings/version-labels.ts';
import type { UpdateState } from '../../../shared/updates/update-state.ts';
import { BrandLockup } from '../../kit/brand/brand-marks.tsx';
import { dorvane } from '../../kit/bridge.ts';
import { Button, ExternalLink } from '../../kit/controls/button.tsx';
import { useAction } from '../../kit/data/use-action.ts';
import { useSitePages } from '../../kit/data/use-site-pages.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Card } from '../../kit/layout/card.tsx';
import { Muted } from '../../kit/layout/page.tsx';
import { Stack } from '../../kit/layout/stack.tsx';
import { ProgressBar } from '../../kit/status/progress.tsx';
import { Notice } from '../../kit/status/states.tsx';
import { GateScreen } from '../gates/gate-screen.tsx';
import styles from '../gates/gates.module.css';
import { downloadPercent, requiredStep } from './update-texts.ts';

export function UpdateRequiredScreen({ state }: { state: UpdateState }) {
  return (
    <GateScreen>
      <BrandLockup size={28} />
      <Card className={styles.card}>
        {/* Made anew for each stage, which drops the error of the stage before. */}
        <RequiredStep key={state.stage} state={state} />
      </Card>
    </GateScreen>
  );
}

function RequiredStep({ state }: { state: UpdateState }) {
  const t = useTranslate();
  const { downloadPageUrl } = useSitePages();
  const action = useAction((name: 'install' | 'now') => dorvane.update[name]());
  const { name, text, button, operation } = requiredStep(state, action.busy);
  const percent = downloadPercent(state.received, state.total);
  const failure = name === 'installing' ? null : state.lastFailure;
  return (
    <div className={styles.panel}>
      <h1>{t(name === 'installing' ? 'Updating Dorvane…' : 'Update Dorvane to continue')}</h1>
      <p>{t(text, { version: isolatedVersion(state.required || state.version || '') })}</p>
      {failure && <Notice tone="warning">{t(failure)}</Notice>}
      {name === 'downloading' && (
        <Stack gap={2}>
          <ProgressBar label={t('Downloading…')} percent={percent} />
          <Muted>{percent}%</Muted>
        </Stack>
      )}
      <Button
        variant="primary"
        size="lg"
        disabled={!operation || action.busy}
        onClick={() => operation && action.run(operation)}
      >
        {t(button)}
      </Button>
      {(name === 'failed' || failure) && (
        <ExternalLink href={downloadPageUrl}>{t('Download from the website')}</ExternalLink>
      )}
      {action.error && <Notice tone="danger">{t(action.error)}</Notice>}
    </div>
  );
}
