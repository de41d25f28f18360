// One tool server: how it stands, what it can do, and which of its tools the agent may use.
import { X } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import type { ConnectorTool, ConnectorView } from '../../../shared/mcp/view.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button, IconButton } from '../../kit/controls/button.tsx';
import { Badge, type Tone } from '../../kit/controls/chips.tsx';
import { Checkbox, Select, TextField } from '../../kit/controls/fields.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { Words } from '../../kit/language/words.tsx';
import { Card } from '../../kit/layout/card.tsx';
import { Muted } from '../../kit/layout/page.tsx';
import { Row, Stack } from '../../kit/layout/stack.tsx';
import { ConnectorLogo } from './connector-logo.tsx';
import styles from './mcp.module.css';
import type { Connectors } from './use-connectors.ts';

const CONNECTOR_STATE_LABELS: Record<ConnectorView['state'], { words: string; tone: Tone }> = {
  connected: { words: phrase('Connected'), tone: 'success' },
  needs_sign_in: { words: phrase('Needs you to sign in'), tone: 'neutral' },
  connecting: { words: phrase('Connecting…'), tone: 'neutral' },
  error: { words: phrase('Not working'), tone: 'danger' },
  off: { words: phrase('Off'), tone: 'neutral' },
};

interface CardProps {
  connector: ConnectorView;
  connectors: Connectors;
}

export function ConnectorCard({ connector, connectors }: CardProps) {
  const t = useTranslate();
  const { id, name, version, state, transport, url, command, description, error, tools } = connector;
  const isOpen = connectors.openId === id;
  const { words, tone } = CONNECTOR_STATE_LABELS[state];
  return (
    <Card role="group" aria-label={name}>
      <Stack>
        <Row gap={3}>
          <ConnectorLogo connector={connector} />
          <div className={styles.names}>
            <strong>
              <Words text={name} /> {version && <small>v{version}</small>}
            </strong>
            <code className={styles.address} dir="ltr">
              {url ?? command}
            </code>
          </div>
          <Badge dot tone={tone}>
            {t(words)}
          </Badge>
        </Row>
        {description && <Words as={Muted} text={description} />}
        {error && state !== 'connected' && (
          <p className={styles.problem} dir="auto">
            {t(error)}
          </p>
        )}
        {state === 'connected' && (
          <Muted>
            {t('{tools} tools ({writes} can change things), {resources} resources, {prompts} prompts', {
              tools: tools.length,
              writes: tools.filter(({ write }) => write).length,
              resources: connector.resources.length,
              prompts: connector.prompts.length,
            })}
          </Muted>
        )}
        {transport === 'http' && !connector.sealed && (
          <Muted>
            {t('This computer cannot encrypt saved sign-ins, so this one lasts until Dorvane closes.')}
          </Muted>
        )}
        {connectors.asksClientId === id && (
          <ClientForm
            busy={connectors.busy !== null}
            onSignIn={(client) => void connectors.signIn(id, client)}
          />
        )}
        <Actions {...{ connector, connectors, isOpen }} />
        {isOpen && <Details {...{ connector, connectors }} />}
      </Stack>
    </Card>
  );
}

function Actions({ connector, connectors, isOpen }: CardProps & { isOpen: boolean }) {
  const t = useTranslate();
  const { id, transport, auth, state, signedIn, enabled } = connector;
  const { busy, act, signIn, setOpen, asksClientId } = connectors;
  const isSigningIn = busy === `sign-in:${id}`;
  const isRemote = transport === 'http';
  return (
    <Row>
      {isRemote && state === 'needs_sign_in' && auth === 'oauth' && asksClientId !== id && (
        <Button
          size="sm"
          variant="primary"
          disabled={busy !== null && !isSigningIn}
          onClick={() => void signIn(id)}
        >
          {t(isSigningIn ? 'Finish in your browser, or try again' : 'Sign in')}
        </Button>
      )}
      {isRemote && signedIn && (
        <Button
          size="sm"
          disabled={busy !== null}
          onClick={() => void act('x', () => dorvane.mcpConnectors.signOut(id))}
        >
          {t('Sign out')}
        </Button>
      )}
      <Button size="sm" variant="ghost" aria-expanded={isOpen} onClick={() => setOpen(isOpen ? null : id)}>
        {t(isOpen ? 'Hide' : 'What it can do')}
      </Button>
      {isRemote && (
        <Row className={styles.end}>
          <Checkbox
            checked={enabled}
            onChange={(on) => void act('x', () => dorvane.mcpConnectors.toggle({ id, enabled: on }))}
          >
            {t('On')}
          </Checkbox>
          <IconButton
            quiet
            label={t('Remove')}
            disabled={busy !== null}
            onClick={() => void act('x', () => dorvane.mcpConnectors.remove(id))}
          >
            <X size={16} aria-hidden />
          </IconButton>
        </Row>
      )}
    </Row>
  );
}

/** As the server's developer settings have to know it. Any port counts as the same address. */
const REDIRECT_ADDRESS = 'http://127.0.0.1/callback';

interface ClientFormProps {
  busy: boolean;
  onSignIn: (client: { clientId: string; clientSecret: string }) => void;
}

function ClientForm({ busy, onSignIn }: ClientFormProps) {
  const t = useTranslate();
  const [clientId, setClientId] = useState('');
  const [clientSecret, setClientSecret] = useState('');
  return (
    <form
      onSubmit={(event) => {
        event.preventDefault();
        onSignIn({ clientId: clientId.trim(), clientSecret: clientSecret.trim() });
      }}
    >
      <Stack gap={3}>
        <Muted>
          {t(
            'Register Dorvane in the developer settings of this server, with the redirect address {address}.',
            {
              address: REDIRECT_ADDRESS,
            },
          )}
        </Muted>
        <Row gap={3} align="end">
          <TextField label={t('Client ID')} spellCheck={false} value={clientId} onChange={setClientId} />
          <TextField
            type="password"
            autoComplete="off"
            label={t('Client secret (if it gave one)')}
            value={clientSecret}
            onChange={setClientSecret}
          />
          <Button type="submit" variant="primary" disabled={busy || !clientId.trim()}>
            {t('Sign in')}
          </Button>
        </Row>
      </Stack>
    </form>
  );
}

function Details({ connector, connectors }: CardProps) {
  const t = useTranslate();
  const { id, transport, auth, tools, resources, prompts } = connector;
  const saveKey = (apiKey: string) =>
    void connectors.act('x', () => dorvane.mcpConnectors.setKey({ id, apiKey }));
  return (
    <Stack gap={5} className={styles.details}>
      {transport === 'http' && auth === 'bearer' && <ReplaceKeyForm onSave={saveKey} />}
      <Listing title={t('Tools')}>
        {tools.length === 0 && <Muted>{t('Nothing yet. It shows here once the server is connected.')}</Muted>}
        {tools.map((tool) => (
          <ToolRow
            key={tool.name}
            tool={tool}
            onChange={(choice) => connectors.setTool({ id, tool: tool.name, ...choice })}
          />
        ))}
      </Listing>
      {resources.length > 0 && <NamedItems title={t('Resources')} items={resources} />}
      {prompts.length > 0 && <NamedItems title={t('Prompts')} items={prompts} />}
    </Stack>
  );
}

function Listing({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section className={styles.listing}>
      <h3>{title}</h3>
      {children}
    </section>
  );
}

function NamedItems({ title, items }: { title: string; items: { name: string; description: string }[] }) {
  return (
    <Listing title={title}>
      <ul>
        {items.map(({ name, description }, at) => (
          <Words key={at} as="li" text={[name, description].filter(Boolean).join(' — ')} />
        ))}
      </ul>
    </Listing>
  );
}

interface ToolRowProps {
  tool: ConnectorTool;
  onChange: (choice: { enabled?: boolean; ask?: boolean }) => void;
}

function ToolRow({ tool, onChange }: ToolRowProps) {
  const t = useTranslate();
  const { title, description, write, enabled, ask } = tool;
  return (
    <div className={styles.tool}>
      <Checkbox
        checked={enabled}
        aria-label={t('Use {tool}', { tool: title })}
        onChange={(on) => onChange({ enabled: on })}
      >
        <Words as="span" text={title} /> {write && <Badge tone="warning">{t('changes things')}</Badge>}
      </Checkbox>
      <Select
        hideLabel
        label={`${t('When to ask')}: ${title}`}
        value={ask ? 'ask' : 'free'}
        disabled={!enabled}
        options={[
          { value: 'ask', label: t('Ask before use') },
          { value: 'free', label: t("Don't ask") },
        ]}
        onChange={(choice) => onChange({ ask: choice === 'ask' })}
      />
      {description && <Words as={Muted} text={description} />}
    </div>
  );
}

function ReplaceKeyForm({ onSave }: { onSave: (key: string) => void }) {
  const t = useTranslate();
  const [key, setKey] = useState('');
  return (
    <form
      className={styles.keyForm}
      onSubmit={(event) => {
        event.preventDefault();
        onSave(key);
        setKey('');
      }}
    >
      <TextField
        type="password"
        autoComplete="off"
        label={t('Replace the key')}
        value={key}
        onChange={setKey}
      />
      <Button type="submit" disabled={!key.trim()}>
        {t('Save')}
      </Button>
    </form>
  );
}
