// What only a beta build shows.
import { betaLine, isBeta } from '../../../../shared/settings/version-labels.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Badge } from '../../../kit/controls/chips.tsx';
import { useIsHosted } from '../../../kit/data/use-local-set-up.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { buildVersion, runningBeta } from '../../../shell/build-facts.ts';
import { goTo } from '../../../shell/route.ts';
import { Note, TextButton } from '../pane-parts.tsx';

export function BetaBadge({ version }: { version: string }) {
  const t = useTranslate();
  return isBeta(version) && <Badge tone="accent">{t('Beta')}</Badge>;
}

function openFeedback(): void {
  dorvane.feedback.open().catch(() => goTo('settings/help'));
}

export function BetaNote() {
  const t = useTranslate();
  const isHosted = useIsHosted();
  if (!runningBeta) return null;
  return (
    <Note>
      {t("You're using the {line} Beta — thanks for helping us improve it.", {
        line: betaLine(buildVersion),
      })}{' '}
      {isHosted && <TextButton onClick={openFeedback}>{t('Give feedback any time.')}</TextButton>}
    </Note>
  );
}
