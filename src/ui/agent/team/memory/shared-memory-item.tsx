// One shared text: who shared it with whom, and changing or deleting it.
import { Building2, Pencil, Trash2, Users } from 'lucide-react';
import { useState } from 'react';
import type { SharedItem } from '../../../../shared/team/workspace.ts';
import { cutWithEllipsis } from '../../../../shared/text/cut.ts';
import { localeFor } from '../../../../shared/language/local-times.ts';
import { Button, IconButton } from '../../../kit/controls/button.tsx';
import { TextArea } from '../../../kit/controls/fields.tsx';
import { useTranslate, useUiLanguage } from '../../../kit/language/language-provider.tsx';
import { Words } from '../../../kit/language/words.tsx';
import { Card } from '../../../kit/layout/card.tsx';
import { useConfirmation } from '../../../kit/layout/confirmation.tsx';
import { Row, Stack } from '../../../kit/layout/stack.tsx';
import styles from './memory.module.css';

const SHOWN_CHARS = 900;

interface SharedMemoryItemProps {
  item: SharedItem;
  mayChange: boolean;
  post: (path: string, body: object) => Promise<boolean>;
}

export function SharedMemoryItem({ item, mayChange, post }: SharedMemoryItemProps) {
  const t = useTranslate();
  const { ask, confirmation } = useConfirmation();
  const { code } = useUiLanguage();
  const { id, scope, title, text, from, updatedAt } = item;
  /** Undefined while nothing is being changed. */
  const [edited, setEdited] = useState<string>();
  const Icon = scope === 'company' ? Building2 : Users;
  const at = new Date(updatedAt);
  const day = Number.isNaN(at.getTime())
    ? ''
    : at.toLocaleDateString(localeFor(code), { day: 'numeric', month: 'short' });

  async function save(): Promise<void> {
    if (await post('/api/org/memory/update', { id, text: edited })) setEdited(undefined);
  }

  return (
    <Card>
      <Stack gap={2}>
        <Row justify="space-between">
          <p className={styles.origin}>
            <Icon size={14} aria-hidden />
            {[t(scope === 'company' ? 'Company' : 'Team'), from, day].filter(Boolean).join(' · ')}
          </p>
          {mayChange && (
            <Row gap={1}>
              <IconButton
                quiet
                label={t('Edit')}
                onClick={() => setEdited((now) => (now === undefined ? text : undefined))}
              >
                <Pencil size={15} aria-hidden />
              </IconButton>
              <IconButton
                quiet
                label={t('Delete')}
                onClick={() =>
                  ask(
                    t('Delete this from shared memory for everyone?'),
                    t('Delete'),
                    () => void post('/api/org/memory/delete', { id }),
                  )
                }
              >
                <Trash2 size={15} aria-hidden />
              </IconButton>
              {confirmation}
            </Row>
          )}
        </Row>
        <Words as="h3" text={title} />
        {edited === undefined ? (
          <Words as="p" className={styles.text} text={cutWithEllipsis(text, SHOWN_CHARS)} />
        ) : (
          <Stack align="start">
            <TextArea
              label={title}
              hideLabel
              rows={6}
              className={styles.edit}
              value={edited}
              onChange={setEdited}
            />
            <Button variant="primary" onClick={() => void save()}>
              {t('Save')}
            </Button>
          </Stack>
        )}
      </Stack>
    </Card>
  );
}
