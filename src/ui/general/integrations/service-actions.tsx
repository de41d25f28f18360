// The buttons that connect and disconnect one service.
import type { IntegrationRow } from '../../../shared/connections/view.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import type { Act } from './use-integrations-view.ts';

interface ActionsProps {
  busy: string | null;
  act: Act;
}

export function ServiceActions({ row, busy, act }: ActionsProps & { row: IntegrationRow }) {
  const t = useTranslate();
  const { id, how, connected, available } = row;
  const isFolder = how === 'folder';
  const connect = () => void act(id, () => dorvane.integrations.connect(id));
  const isRunning = busy === id;

  if (!connected) {
    if (!available) return null;
    const running = isFolder ? t('Choosing…') : t('Opening…');
    const usual = isFolder ? t('Choose folder') : t('Connect');
    return (
      <Button size="sm" disabled={busy !== null} onClick={connect}>
        {isRunning ? running : usual}
      </Button>
    );
  }
  return (
    <>
      {isFolder && (
        <Button size="sm" disabled={busy !== null} onClick={connect}>
          {t('Change folder')}
        </Button>
      )}
      <DisconnectButton id={id} label={t('Disconnect')} {...{ busy, act }} />
    </>
  );
}

export function DisconnectButton({ id, label, busy, act }: ActionsProps & { id: string; label: string }) {
  const t = useTranslate();
  return (
    <Button
      size="sm"
      disabled={busy !== null}
      onClick={() => void act(id, () => dorvane.integrations.disconnect(id))}
    >
      {busy === id ? t('Disconnecting…') : label}
    </Button>
  );
}
