// Tool servers on the web: adding one by its address or from the directory, and the cards of those that are there.
import { ChevronDown, ChevronUp, Plus } from 'lucide-react';
import { type KeyboardEvent, useState } from 'react';
import { asksBeforeSending } from '../../../shared/agent/safety/approval-levels.ts';
import { type ConnectorAuth, type DirectoryEntry, MCP_DIRECTORY } from '../../../shared/mcp/directory.ts';
import { sameServer } from '../../../shared/mcp/identity.ts';
import { type DirectoryAction, directoryConnectorAction } from '../../../shared/mcp/view.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button, IconButton } from '../../kit/controls/button.tsx';
import { Select, TextField } from '../../kit/controls/fields.tsx';
import { useSettings } from '../../kit/data/use-settings.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { Words } from '../../kit/language/words.tsx';
import { Muted } from '../../kit/layout/page.tsx';
import { Grid, Row, Stack } from '../../kit/layout/stack.tsx';
import { ConnectorCard } from './connector-card.tsx';
import { ConnectorLogo } from './connector-logo.tsx';
import styles from './mcp.module.css';
import { type Connectors, useConnectors } from './use-connectors.ts';

const EXAMPLE_ADDRESS = 'https://tools.example.com/mcp';

const AUTH_CHOICES = [
  { value: 'oauth', label: phrase('Sign in with the browser') },
  { value: 'bearer', label: phrase('A key') },
  { value: 'none', label: phrase('No sign-in') },
] as const;

export function CustomConnectorsPanel() {
  const t = useTranslate();
  const connectors = useConnectors();
  const [url, setUrl] = useState('');
  const [auth, setAuth] = useState<ConnectorAuth>('oauth');
  const [showsPopular, setShowsPopular] = useState(false);
  const { list = [], error } = connectors;
  const { settings } = useSettings();

  /** Only the user has its key. */
  const askForKey = (entry: DirectoryEntry) => {
    setUrl(entry.url);
    setAuth('bearer');
    setShowsPopular(false);
  };

  return (
    <Stack gap={5}>
      <Muted>
        {t(
          'Connect any tool server by its address, the way you add a custom connector in Claude. Sign in once, and the agent can use what it offers in its tasks.',
        )}{' '}
        {asksBeforeSending(settings) && t('Tools that change things ask you first.')}
      </Muted>
      <AddForm {...{ connectors, url, setUrl, auth, setAuth }} />
      <div>
        <Button
          size="sm"
          variant="ghost"
          icon={showsPopular ? ChevronUp : ChevronDown}
          aria-expanded={showsPopular}
          onClick={() => setShowsPopular(!showsPopular)}
        >
          {t('Popular servers')}
        </Button>
      </div>
      {showsPopular && (
        <Grid min={240}>
          {MCP_DIRECTORY.map((entry) => (
            <DirectoryTile key={entry.id} {...{ entry, connectors }} onNeedsKey={() => askForKey(entry)} />
          ))}
        </Grid>
      )}
      {error && (
        <p className={styles.problem} role="status">
          {t(error)}
        </p>
      )}
      {list.map((connector) => (
        <ConnectorCard key={connector.id} {...{ connector, connectors }} />
      ))}
    </Stack>
  );
}

interface AddFormProps {
  connectors: Connectors;
  url: string;
  setUrl: (url: string) => void;
  auth: ConnectorAuth;
  setAuth: (auth: ConnectorAuth) => void;
}

function AddForm({ connectors, url, setUrl, auth, setAuth }: AddFormProps) {
  const t = useTranslate();
  const [apiKey, setApiKey] = useState('');
  const [authHeader, setAuthHeader] = useState('');
  const { busy } = connectors;

  async function add() {
    if (busy !== null || !(await connectors.add({ url, auth, apiKey, authHeader }))) return;
    setUrl('');
    setApiKey('');
  }

  const addOnEnter = (event: KeyboardEvent) => {
    if (event.key === 'Enter') void add();
  };
  return (
    <Stack>
      <TextField
        hideLabel
        label={t('Server address')}
        placeholder={t('Server address, e.g. {address}', { address: EXAMPLE_ADDRESS })}
        spellCheck={false}
        value={url}
        onChange={setUrl}
        onKeyDown={addOnEnter}
      />
      <Row gap={3} align="end">
        <Select
          label={t('How it signs in')}
          value={auth}
          options={AUTH_CHOICES.map(({ value, label }) => ({ value, label: t(label) }))}
          onChange={setAuth}
        />
        <Button variant="primary" disabled={busy !== null || !url.trim()} onClick={() => void add()}>
          {t(busy === 'add' ? 'Connecting…' : 'Connect')}
        </Button>
      </Row>
      {auth === 'bearer' && (
        <Row gap={3} className={styles.fields}>
          <TextField
            className={styles.wideField}
            type="password"
            autoComplete="off"
            label={t('Key')}
            value={apiKey}
            onChange={setApiKey}
          />
          <TextField
            className={styles.wideField}
            label={t('Header (optional), e.g. X-Api-Key')}
            spellCheck={false}
            value={authHeader}
            onChange={setAuthHeader}
          />
        </Row>
      )}
    </Stack>
  );
}

const ACTION_LABELS: Record<Exclude<DirectoryAction, 'add'>, string> = {
  added: phrase('Added'),
  sign_in: phrase('Sign in'),
  connecting: phrase('Connecting…'),
  retry: phrase('Try again'),
  enable: phrase('Turn on'),
};

function DirectoryTile(props: { entry: DirectoryEntry; connectors: Connectors; onNeedsKey: () => void }) {
  const { entry, connectors, onNeedsKey } = props;
  const { name, url, auth, description, mark = null } = entry;
  return (
    <div className={styles.tile}>
      <ConnectorLogo connector={{ logo: null, mark, name }} size={32} />
      <div className={styles.names}>
        <strong>
          <Words text={name} />
        </strong>
        <Muted>
          <Words text={description} />
        </Muted>
      </div>
      <DirectoryButton
        {...{ entry, connectors }}
        onAdd={() => (auth === 'bearer' ? onNeedsKey() : void connectors.add({ url, auth }))}
      />
    </div>
  );
}

function DirectoryButton(props: { entry: DirectoryEntry; connectors: Connectors; onAdd: () => void }) {
  const t = useTranslate();
  const { entry, connectors, onAdd } = props;
  const { list, busy, act, signIn } = connectors;
  const connector = list?.find(({ url }) => url && sameServer(url, entry.url));
  const action = directoryConnectorAction(connector);
  const isWaiting = busy !== null || !list;
  if (!connector || action === 'add')
    return (
      <IconButton label={t('Add {name}', { name: entry.name })} disabled={isWaiting} onClick={onAdd}>
        <Plus size={16} aria-hidden />
      </IconButton>
    );
  const { id } = connector;
  const press = () =>
    void (action === 'sign_in'
      ? signIn(id)
      : act(`retry:${id}`, () => dorvane.mcpConnectors.toggle({ id, enabled: true })));
  return (
    <Button
      size="sm"
      aria-label={`${entry.name}: ${t(ACTION_LABELS[action])}`}
      disabled={isWaiting || action === 'added' || action === 'connecting'}
      onClick={press}
    >
      {t(ACTION_LABELS[action])}
    </Button>
  );
}
