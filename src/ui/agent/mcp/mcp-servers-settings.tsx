// The user's own tool servers: programs that Dorvane runs in the background. Those on the web have a page of their own.
import { X } from 'lucide-react';
import { type KeyboardEvent, useState } from 'react';
import { asksBeforeSending } from '../../../shared/agent/safety/approval-levels.ts';
import { oneAtATime } from '../../../shared/basics/in-turn.ts';
import { said, type Sayable } from '../../../shared/language/said.ts';
import { slugFor } from '../../../shared/mcp/identity.ts';
import type { McpServerStatus } from '../../../shared/mcp/view.ts';
import type { McpServerConfig } from '../../../shared/settings/blocks.ts';
import { splitWords } from '../../../shared/text/strings.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button, IconButton } from '../../kit/controls/button.tsx';
import { ToggleSwitch } from '../../kit/controls/choices.tsx';
import { isEnter } from '../../kit/controls/enter-key.ts';
import { TextField } from '../../kit/controls/fields.tsx';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useDraft } from '../../kit/data/use-draft.ts';
import type { SettingsAccess } from '../../kit/data/use-settings.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { Row } from '../../kit/layout/stack.tsx';
import { SettingsRow } from '../../kit/settings/settings-rows.tsx';
import styles from './mcp.module.css';

/** What the built-in servers are for, by their command. They can only be switched on and off. */
const mcpServerNotes = new Map([
  [
    'dorvane:chrome-devtools',
    {
      title: 'Chrome DevTools',
      summary: phrase(
        'Network requests, the console, performance traces, device emulation and protocol-level input: things a browser extension cannot reach. It drives a browser that Dorvane launches, not the one you are signed into, so use it to inspect and test pages, not to act on your own accounts.',
      ),
    },
  ],
]);

type Change = (servers: McpServerConfig[]) => McpServerConfig[];

function useServers({ updateSettings }: SettingsAccess) {
  const status = useBridgeData(() => dorvane.agent.mcp.status());
  const [restarting, setRestarting] = useState(false);
  const [inTurn] = useState(oneAtATime);

  async function restart() {
    setRestarting(true);
    try {
      status.set(await dorvane.agent.mcp.reload());
    } finally {
      setRestarting(false);
    }
  }

  /** Made to the newest list: leaving a field by pressing a switch makes two changes at once. */
  async function change(make: Change) {
    await inTurn(async () => {
      const { mcpServers } = await dorvane.settings.get();
      await updateSettings({ mcpServers: make(mcpServers) });
    });
    await restart();
  }

  const orWarn = (work: Promise<void>) =>
    void work.catch((error: unknown) => console.warn('[mcp] could not change the servers:', error));
  return {
    statuses: status.data ?? [],
    restarting,
    restart: () => orWarn(restart()),
    change: (make: Change) => orWarn(change(make)),
  };
}

export function McpServersSettings(props: SettingsAccess) {
  const t = useTranslate();
  const { statuses, restarting, restart, change } = useServers(props);
  const { mcpServers } = props.settings;
  const statusOf = (server: McpServerConfig) => {
    // Of two servers with one name only the first runs.
    const first = mcpServers.find((other) => other.enabled && slugFor(other) === slugFor(server));
    return first?.id === server.id ? statuses.find(({ name }) => name === slugFor(server)) : undefined;
  };
  const replace = (id: string, patch: Partial<McpServerConfig>) =>
    change((servers) => servers.map((server) => (server.id === id ? { ...server, ...patch } : server)));
  const addServer = () =>
    change((servers) => [
      ...servers,
      { id: `mcp-${Date.now()}`, name: '', command: '', args: [], enabled: false },
    ]);

  return (
    <>
      <SettingsRow
        title={
          <span className={styles.intro}>
            {t(
              'For people who add their own tools to the agent. Each one is a program Dorvane runs in the background, and the agent can use what it offers.',
            )}{' '}
            {asksBeforeSending(props.settings) && t('Tools that change things ask you first.')}
          </span>
        }
      />
      {mcpServers
        .filter(({ url }) => !url)
        .map((server) => (
          <ServerRow
            key={server.id}
            server={server}
            status={server.enabled && <StatusLine restarting={restarting} status={statusOf(server)} />}
            onChange={(patch) => replace(server.id, patch)}
            onRemove={() => change((servers) => servers.filter(({ id }) => id !== server.id))}
          />
        ))}
      <div className={styles.buttons}>
        <Button size="sm" onClick={addServer}>
          {t('Add a server')}
        </Button>
        {mcpServers.some(({ enabled }) => enabled) && (
          <Button size="sm" variant="ghost" busy={restarting} onClick={restart}>
            {restarting ? t('Restarting…') : t('Restart all')}
          </Button>
        )}
      </div>
    </>
  );
}

interface ServerRowProps {
  server: McpServerConfig;
  status: React.ReactNode;
  onChange: (patch: Partial<McpServerConfig>) => void;
  onRemove: () => void;
}

function ServerRow({ server, status, onChange, onRemove }: ServerRowProps) {
  const t = useTranslate();
  const { name, command, args, enabled } = server;
  const note = mcpServerNotes.get(command);
  const toggle = (
    <ToggleSwitch
      on={enabled}
      label={note?.title ?? (name || t('Tool server'))}
      onChange={() => onChange({ enabled: !enabled })}
    />
  );
  if (note)
    return (
      <SettingsRow title={note.title} description={note.summary} control={toggle}>
        {status}
      </SettingsRow>
    );
  return (
    <div className={styles.server}>
      <Row className={styles.fields}>
        <CommittedField label={t('name')} stored={name} onCommit={(text) => onChange({ name: text })} />
        <CommittedField
          label={t('command, e.g. npx')}
          stored={command}
          onCommit={(text) => onChange({ command: text })}
        />
        <CommittedField
          wide
          label={t('arguments')}
          stored={args.join(' ')}
          onCommit={(text) => onChange({ args: splitWords(text) })}
        />
        {toggle}
        <IconButton quiet label={t('Remove')} onClick={onRemove}>
          <X size={16} aria-hidden />
        </IconButton>
      </Row>
      {status}
    </div>
  );
}

/** Stored when it is left or Enter is pressed: each stored command is run, and half a name is another program's. */
function CommittedField(props: {
  label: string;
  stored: string;
  wide?: boolean;
  onCommit: (text: string) => void;
}) {
  const { label, stored, wide, onCommit } = props;
  const [draft, setDraft] = useDraft(stored);
  const leaveOnEnter = (event: KeyboardEvent<HTMLInputElement>) => {
    if (isEnter(event)) event.currentTarget.blur();
  };
  return (
    <TextField
      hideLabel
      className={wide ? styles.wideField : styles.field}
      label={label}
      placeholder={label}
      spellCheck={false}
      value={draft}
      onChange={setDraft}
      onKeyDown={leaveOnEnter}
      onBlur={() => draft !== stored && onCommit(draft)}
    />
  );
}

/** The server's own words, and ours about it, are the same in both languages. */
function StatusLine({ restarting, status }: { restarting: boolean; status: McpServerStatus | undefined }) {
  const t = useTranslate();
  const [text, isWarning] = statusText(restarting, status);
  return (
    <p className={styles.status} data-tone={isWarning ? 'warning' : undefined} role="status" dir="auto">
      {t(text)}
    </p>
  );
}

function statusText(restarting: boolean, status: McpServerStatus | undefined): [Sayable, boolean] {
  if (restarting) return [phrase('Starting…'), false];
  if (status?.error) return [status.error, true];
  if (!status?.running) return [phrase('Not running'), false];
  const { tools } = status;
  if (tools === 0) return [phrase('Running — 0 tools (it started but exposed nothing)'), true];
  return [tools === 1 ? phrase('Running — 1 tool') : said('Running — {n} tools', { n: tools }), false];
}
