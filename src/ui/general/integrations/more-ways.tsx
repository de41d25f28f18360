// What else connects the agent. Each way is one row, and opens its panel in a dialog.
import { Globe, Plug, Plus, Smartphone, type LucideIcon } from 'lucide-react';
import type { ComponentType, ReactNode } from 'react';
import { browserLabel } from '../../../shared/browser/browsers.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useIsLocal } from '../../kit/data/use-local-set-up.ts';
import { useWhatWorks } from '../../kit/data/what-works.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { IconTile } from '../../kit/layout/card.tsx';
import { Modal } from '../../kit/layout/modal.tsx';
import { Muted, Section } from '../../kit/layout/page.tsx';
import { Stack } from '../../kit/layout/stack.tsx';
import { goTo } from '../../shell/route.ts';
import { CustomConnectorsPanel } from '../../agent/mcp/custom-connectors-panel.tsx';
import { ClaudeAccessPanel } from './claude/claude-access-panel.tsx';
import { BrowserHelperPanel } from './helper/browser-helper-panel.tsx';
import { PhoneSignInPanel } from './phone/phone-sign-in-panel.tsx';
import { CardGrid, ConnectedStatus, ConnectionCard, MarkTile } from './service-card.tsx';

interface Way {
  id: string;
  /** Also the dialog's title. "{browser}" is the one that the helper is for. */
  name: string;
  description: string;
  mark: ReactNode;
  button: string;
  icon?: LucideIcon;
  Panel: ComponentType;
  /** Shown in place of the description, which goes behind the "i". */
  Status?: ComponentType;
  /** Only a hosted service can be reached by other devices. */
  needsService?: boolean;
}

function CompactHelperPanel() {
  const t = useTranslate();
  return (
    <Stack>
      <Muted>{t('Through this helper the agent works in your own tabs.')}</Muted>
      <BrowserHelperPanel compact />
    </Stack>
  );
}

function HelperStatus() {
  const t = useTranslate();
  return useWhatWorks().hasBrowser ? <ConnectedStatus /> : t('Not connected');
}

const tile = (icon: LucideIcon) => <IconTile icon={icon} size={40} />;

const WAYS: readonly Way[] = [
  {
    id: 'claude',
    name: 'Claude',
    description: phrase('Use Dorvane from Claude and Claude Code'),
    mark: <MarkTile id="claude" />,
    button: phrase('Connect'),
    icon: Plus,
    Panel: ClaudeAccessPanel,
  },
  {
    id: 'connectors',
    name: phrase('Custom connectors'),
    description: phrase('Any tool server, by its address'),
    mark: tile(Plug),
    button: phrase('Manage'),
    Panel: CustomConnectorsPanel,
  },
  {
    id: 'chrome',
    name: phrase('{browser} helper'),
    description: phrase('How the agent works in your browser'),
    mark: tile(Globe),
    button: phrase('Manage'),
    Panel: CompactHelperPanel,
    Status: HelperStatus,
  },
  {
    id: 'phone',
    name: phrase('Phone & web'),
    description: phrase('Your chats and the agent, from any browser'),
    mark: tile(Smartphone),
    button: phrase('Manage'),
    Panel: PhoneSignInPanel,
    needsService: true,
  },
];

/** The address names the one that is open, so that a link leads to it. */
export function MoreWays({ openId }: { openId?: string }) {
  const t = useTranslate();
  const isLocal = useIsLocal();
  const ways = WAYS.filter(({ needsService }) => !(needsService && isLocal));
  const shown = ways.find(({ id }) => id === openId);
  const helper = useBridgeData(() => dorvane.browser.helper(), { reloadOn: dorvane.browser.onStatus }).data;
  const nameOf = ({ name }: Way) => t(name, { browser: browserLabel(helper?.guide) });
  return (
    <Section title={t('More ways to connect')}>
      <CardGrid>
        {ways.map((way) => {
          const { id, description, mark, button, icon, Status } = way;
          const name = nameOf(way);
          return (
            <ConnectionCard
              key={id}
              mark={mark}
              label={name}
              status={Status ? <Status /> : t(description)}
              detail={Status && t(description)}
            >
              <div>
                <Button
                  size="sm"
                  icon={icon}
                  aria-label={`${name}: ${t(button)}`}
                  onClick={() => goTo(`integrations/${id}`)}
                >
                  {t(button)}
                </Button>
              </div>
            </ConnectionCard>
          );
        })}
      </CardGrid>
      {shown && (
        <Modal open title={nameOf(shown)} onClose={() => goTo('integrations')}>
          <shown.Panel />
        </Modal>
      )}
    </Section>
  );
}
