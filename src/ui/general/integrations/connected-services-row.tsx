// The row of Settings that tells what is connected and leads to the Integrations page.
import { LinkButton } from '../../kit/controls/button.tsx';
import { useWhatWorks } from '../../kit/data/what-works.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { SettingsRow } from '../../kit/settings/settings-rows.tsx';
import { useConnectedSummary } from './use-connected-summary.ts';
import { useIntegrationsView } from './use-integrations-view.ts';

export function ConnectedServicesRow() {
  const t = useTranslate();
  const { view } = useIntegrationsView();
  const summary = useConnectedSummary(view);
  const isSignedOut = view?.signedIn === false;
  const line = isSignedOut
    ? t('Sign in to connect services.')
    : (summary ?? t('Checking what is connected…'));
  const { noKeys } = useWhatWorks();
  const note = t(
    noKeys
      ? 'Google, Slack, Notion and others are managed on the Integrations page. For everything else the agent uses your browser while its helper is connected.'
      : 'Google, Slack, Notion and others are managed on the Integrations page. For everything else the agent uses your own apps, and your browser while its helper is connected.',
  );
  return (
    <SettingsRow
      title="Connected services"
      description={`${line} ${note}`}
      control={<LinkButton href="#/integrations">{t('Open Integrations')}</LinkButton>}
    />
  );
}
