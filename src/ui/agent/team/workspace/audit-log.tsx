// Who did what to whom in the workspace. Read only when it is asked for.
import { useState } from 'react';
import { asList, asRecord, asString } from '../../../../shared/basics/records.ts';
import { dateAndTime } from '../../../../shared/language/local-times.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useTranslate, useUiLanguage } from '../../../kit/language/language-provider.tsx';
import { Card } from '../../../kit/layout/card.tsx';
import { Muted, Section } from '../../../kit/layout/page.tsx';
import styles from './workspace.module.css';

interface AuditEntry {
  actor: string;
  action: string;
  target: string;
  at: string;
}

async function readEntries(): Promise<AuditEntry[] | null> {
  const { ok, body } = await dorvane.org.call('/api/org/audit', 'GET');
  if (!ok) return null;
  return asList(asRecord(body).entries)
    .map(asRecord)
    .map(({ actor, action, target, at }) => ({
      actor: asString(actor),
      action: asString(action),
      target: asString(target),
      at: asString(at),
    }));
}

export function AuditLog() {
  const t = useTranslate();
  const { code } = useUiLanguage();
  const [entries, setEntries] = useState<AuditEntry[]>();
  const show = async () => {
    const read = await readEntries();
    if (read) setEntries(read);
  };
  return (
    <Section
      title={t('Audit log')}
      actions={<Button onClick={() => void show()}>{entries ? t('Refresh') : t('Show')}</Button>}
    >
      {entries && (
        <Card className={styles.audit}>
          {entries.length === 0 && <Muted>{t('Nothing yet.')}</Muted>}
          {entries.map(({ actor, action, target, at }, index) => (
            <p key={index}>
              <span>
                <b>{actor || t('Someone')}</b> · {action}
                {target && ` · ${target}`}
              </span>
              <time>{Number.isNaN(Date.parse(at)) ? '' : dateAndTime(at, code)}</time>
            </p>
          ))}
        </Card>
      )}
    </Section>
  );
}
