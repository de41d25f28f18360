// Where and when an item was last used or refused.
import { Check, TriangleAlert } from 'lucide-react';
import type { AuditEvent } from '../../../shared/credentials/records.ts';
import { dorvane } from '../../kit/bridge.ts';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useTranslate, useUiLanguage } from '../../kit/language/language-provider.tsx';
import { IconTile, List, ListItem } from '../../kit/layout/card.tsx';
import { Muted } from '../../kit/layout/page.tsx';
import { ErrorState } from '../../kit/status/states.tsx';
import { hostnameOf, shortDateTime, walletActionLabels, walletFieldLabels } from './labels.ts';

const EVENTS_SHOWN = 6;

function ActivityLine({ event }: { event: AuditEvent }) {
  const t = useTranslate();
  const { code } = useUiLanguage();
  const { allowed, action = '', field = '', origin, reason = 'not authorized' } = event;
  return (
    <ListItem
      leading={<IconTile icon={allowed ? Check : TriangleAlert} tone={allowed ? 'success' : 'warning'} />}
      title={
        allowed
          ? t('{action} on {site}', {
              action: t(walletActionLabels[action] ?? action),
              site: hostnameOf(origin),
            })
          : t('Blocked — {reason}', { reason })
      }
      description={`${shortDateTime(event.at, code)} · ${t(walletFieldLabels[field] ?? '')}`}
    />
  );
}

export function ActivityLog({ id }: { id: string }) {
  const t = useTranslate();
  const log = useBridgeData(() => dorvane.credentials.audit(id), { key: id });
  if (log.error) return <ErrorState title={t('The log could not be read.')} onRetry={log.reload} />;
  if (!log.data) return <Muted>{t('Reading the log…')}</Muted>;
  if (log.data.length === 0) {
    return <Muted>{t('Nothing yet. Uses appear here — never the values, only where and when.')}</Muted>;
  }
  return (
    <List>
      {log.data.slice(0, EVENTS_SHOWN).map((event, index) => (
        <ActivityLine key={index} event={event} />
      ))}
    </List>
  );
}
