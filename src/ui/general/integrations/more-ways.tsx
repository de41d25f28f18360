// What else connects the agent. Each way is one row, and opens its panel in a dialog.
import { Globe, Plug, type LucideIcon } from 'lucide-react';
import { type ComponentType, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { IconTile } from '../../kit/layout/card.tsx';
import { Modal } from '../../kit/layout/modal.tsx';
import { Section } from '../../kit/layout/page.tsx';
import { CustomConnectorsPanel } from '../../agent/mcp/custom-connectors-panel.tsx';
import { BrowserHelperPanel } from './helper/browser-helper-panel.tsx';
import { CardGrid, ConnectionCard } from './service-card.tsx';

interface Way {
  id: string;
  /** Also the dialog's title. */
  name: string;
  description: string;
  icon: LucideIcon;
  button: string;
  Panel: ComponentType;
}

const CompactHelperPanel = () => <BrowserHelperPanel compact />;

const WAYS: readonly Way[] = [
  {
    id: 'chrome',
    name: phrase('Chrome helper'),
    description: phrase('How the agent works in your browser'),
    icon: Globe,
    button: phrase('Manage'),
    Panel: CompactHelperPanel,
  },
  {
    id: 'connectors',
    name: phrase('Custom connectors'),
    description: phrase('Connect any tool server by its address'),
    icon: Plug,
    button: phrase('Manage'),
    Panel: CustomConnectorsPanel,
  },
];

export function MoreWays() {
  const t = useTranslate();
  const [openId, setOpen] = useState<string | null>(null);
  const shown = WAYS.find(({ id }) => id === openId);
  return (
    <Section title={t('More ways to connect')}>
      <CardGrid>
        {WAYS.map(({ id, name, description, icon, button }) => (
          <ConnectionCard key={id} mark={<IconTile icon={icon} />} label={t(name)} status={t(description)}>
            <div>
              <Button size="sm" aria-label={`${t(name)}: ${t(button)}`} onClick={() => setOpen(id)}>
                {t(button)}
              </Button>
            </div>
          </ConnectionCard>
        ))}
      </CardGrid>
      {shown && (
        <Modal open title={t(shown.name)} onClose={() => setOpen(null)}>
          <shown.Panel />
        </Modal>
      )}
    </Section>
  );
}
