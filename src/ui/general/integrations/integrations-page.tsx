// What the agent may use for the user.
import { Card } from '../../kit/layout/card.tsx';
import { Page, PageHeader } from '../../kit/layout/page.tsx';
import { BrowserHelperPanel } from './browser-helper-panel.tsx';

export function IntegrationsPage() {
  return (
    <Page>
      <PageHeader title="Integrations" lede="The accounts and apps the agent may use for you." />
      <Card flush>
        <BrowserHelperPanel />
      </Card>
    </Page>
  );
}
