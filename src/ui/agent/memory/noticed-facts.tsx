// What was only noticed about the user, in passing or in an import. It is used for nothing until they keep it.
import type { MemoryItem } from '../../../shared/memory/items.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { useAction } from '../../kit/data/use-action.ts';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Words } from '../../kit/language/words.tsx';
import { List, ListItem } from '../../kit/layout/card.tsx';
import { FirstRows } from '../../kit/layout/first-rows.tsx';
import { Muted } from '../../kit/layout/page.tsx';
import styles from './memory.module.css';

export function NoticedFacts({ onKept }: { onKept: () => void }) {
  const t = useTranslate();
  const noticed = useBridgeData(() => dorvane.memory.pending());
  const decide = useAction(async ({ id }: MemoryItem, keep: boolean) => {
    noticed.set(await dorvane.memory.decide(id, keep));
    if (keep) onKept();
  });
  if (!noticed.data?.length) return null;
  return (
    <section className={styles.noticed} aria-label={t('Noticed, and not used yet')}>
      <Muted>{t('Dorvane noticed this. It uses only what you keep.')}</Muted>
      <FirstRows items={noticed.data}>
        {(first) => (
          <List>
            {first.map((item) => (
              <ListItem
                key={item.id}
                title={<Words className={styles.fact} text={item.text} />}
                actions={
                  <>
                    <Button size="sm" disabled={decide.busy} onClick={() => decide.run(item, true)}>
                      {t('Keep')}
                    </Button>
                    <Button
                      size="sm"
                      variant="ghost"
                      disabled={decide.busy}
                      onClick={() => decide.run(item, false)}
                    >
                      {t('Forget')}
                    </Button>
                  </>
                }
              />
            ))}
          </List>
        )}
      </FirstRows>
      {decide.error && (
        <p role="alert" className={styles.error}>
          {t(decide.error)}
        </p>
      )}
    </section>
  );
}
