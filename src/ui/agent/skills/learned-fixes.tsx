// What got the agent past a problem once, and is tried again when the problem comes back. A wrong one can be taken away.
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { useAction } from '../../kit/data/use-action.ts';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Words } from '../../kit/language/words.tsx';
import { List, ListItem } from '../../kit/layout/card.tsx';
import { FirstRows } from '../../kit/layout/first-rows.tsx';
import { Section } from '../../kit/layout/page.tsx';
import { Notice } from '../../kit/status/states.tsx';

export function LearnedFixes() {
  const t = useTranslate();
  const learned = useBridgeData(() => dorvane.agent.learned.list());
  const forget = useAction(async (id: string) => learned.set(await dorvane.agent.learned.forget(id)));
  const { conclusions = [] } = learned.data ?? {};
  if (conclusions.length === 0) return null;
  return (
    <Section
      title={t('What the agent learned by itself')}
      description={t('It tries these again when the same problem comes up.')}
    >
      {forget.error && <Notice tone="danger">{t(forget.error)}</Notice>}
      <FirstRows items={conclusions}>
        {(shown) => (
          <List>
            {shown.map(({ id, problem, fix }) => (
              <ListItem
                key={id}
                title={<Words text={fix} />}
                description={<Words text={problem} />}
                actions={
                  <Button size="sm" variant="ghost" disabled={forget.busy} onClick={() => forget.run(id)}>
                    {t('Forget')}
                  </Button>
                }
              />
            ))}
          </List>
        )}
      </FirstRows>
    </Section>
  );
}
