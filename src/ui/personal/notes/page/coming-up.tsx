// Reminders and routines that are coming up. Alarms have a list of their own.
import { Bell, CalendarClock } from 'lucide-react';
import type { UpcomingItem } from '../../../../shared/notes/reminder.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import type { BridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Card, IconTile, List, ListItem } from '../../../kit/layout/card.tsx';
import { Muted, Section } from '../../../kit/layout/page.tsx';
import { useDueText } from './due-text.ts';

export function ComingUp({ upcoming }: { upcoming: BridgeData<UpcomingItem[]> }) {
  const t = useTranslate();
  const dueText = useDueText();
  const items = (upcoming.data ?? []).filter(({ alarm }) => !alarm);

  function finish(id: string): void {
    void dorvane.reminders
      .done(id)
      .catch((error: unknown) => console.warn('[notes] could not mark the reminder done:', error))
      .finally(upcoming.reload);
  }

  return (
    <Section title={t('Coming up')}>
      {items.length === 0 ? (
        <Card>
          <Muted>
            {t('Nothing is due. A reminder tells you something; a routine does the work. Both show up here.')}
          </Muted>
        </Card>
      ) : (
        <List>
          {items.map(({ kind, id, label, dueAt, repeat, status }) => (
            <ListItem
              key={`${kind}-${id}`}
              leading={<IconTile icon={kind === 'reminder' ? Bell : CalendarClock} size={32} />}
              title={<bdi>{label}</bdi>}
              description={
                <>
                  {dueText(dueAt)} · <bdi>{t(repeat)}</bdi>
                  {kind === 'routine' && ` · ${t(status)}`}
                </>
              }
              actions={
                kind === 'reminder' && (
                  <Button size="sm" onClick={() => finish(id)}>
                    {t('Done')}
                  </Button>
                )
              }
            />
          ))}
        </List>
      )}
    </Section>
  );
}
