// What the agent remembers about the user: seen, added to, corrected, filed under a life, forgotten and brought back.
import { useState, type FormEvent } from 'react';
import type { LifeView, MemoryFactView } from '../../../shared/memory/fact-view.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { Tabs } from '../../kit/controls/choices.tsx';
import { TextField } from '../../kit/controls/fields.tsx';
import { useAction } from '../../kit/data/use-action.ts';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useEmptyText } from '../../kit/incognito/incognito.tsx';
import { useTranslate, useUiLanguage } from '../../kit/language/language-provider.tsx';
import { OneLine } from '../../kit/language/one-line.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { List } from '../../kit/layout/card.tsx';
import { FirstRows } from '../../kit/layout/first-rows.tsx';
import { Muted } from '../../kit/layout/page.tsx';
import { SettingsSectionTitle } from '../../kit/settings/settings-rows.tsx';
import { FactRow } from './fact-row.tsx';
import { ImportMemoryRow } from './import-memory-row.tsx';
import { lifeLabel, lifeOf, SHARED } from './lives.ts';
import styles from './memory.module.css';
import { NoticedFacts } from './noticed-facts.tsx';

const ALL = '';

/** Shared belongs to all lives and is none of its own. */
const severalLives = (lives: readonly LifeView[]) => lives.filter(({ id }) => id !== SHARED).length > 1;

export function MemorySettings() {
  const t = useTranslate();
  const { dir } = useUiLanguage();
  const facts = useBridgeData(() => dorvane.agent.memory.list());
  const lives = useBridgeData(() => dorvane.agent.memory.lives());
  const nothing = useEmptyText(
    phrase("Nothing here. It adds what it learns, and only uses what's relevant to what you ask."),
  );
  const [chosenLife, setChosenLife] = useState(ALL);
  const [forgotten, setForgotten] = useState<MemoryFactView | null>(null);
  const known = lives.data ?? [];

  /** A change of the facts can bring a life, or leave one empty. */
  function showFacts(changed: MemoryFactView[]) {
    facts.set(changed);
    lives.reload();
  }
  function reload() {
    facts.reload();
    lives.reload();
  }
  const forget = useAction(async (fact: MemoryFactView) => {
    showFacts(await dorvane.agent.memory.forget(fact.id));
    setForgotten(fact);
  });
  const restore = useAction(async ({ id }: MemoryFactView) => {
    showFacts(await dorvane.agent.memory.restore(id));
    setForgotten(null);
  });
  const move = useAction(async (section: string, life: string) => {
    showFacts(await dorvane.agent.memory.move(section, life));
  });

  const filled = known.filter(({ sections }) => sections > 0);
  const tabs = severalLives(filled) ? filled : [];
  // A life that its last section has left has no tab any more.
  const life = tabs.some(({ id }) => id === chosenLife) ? chosenLife : ALL;
  const shown = (facts.data ?? []).filter((fact) => life === ALL || lifeOf(fact) === life);
  const list = (
    <FirstRows key={life} items={shown}>
      {(first) => (
        <List>
          {first.map((fact) => (
            <FactRow
              key={`${fact.section} ${fact.id}`}
              fact={fact}
              onChanged={showFacts}
              lives={severalLives(known) ? known : []}
              onMove={(target) => move.run(fact.section, target)}
              onForget={() => forget.run(fact)}
            />
          ))}
        </List>
      )}
    </FirstRows>
  );
  const problem = forget.error ?? restore.error ?? move.error;

  return (
    <>
      <SettingsSectionTitle title="WHAT IT REMEMBERS ABOUT YOU" />
      <div className={styles.block}>
        <ImportMemoryRow onImported={reload} />
        <NewFact onAdded={showFacts} />
        <NoticedFacts onKept={reload} />
        {facts.data?.length === 0 && <Muted>{t(nothing)}</Muted>}
        {tabs.length > 0 && (
          <>
            <Muted>
              {t(
                'Dorvane keeps your personal life and each business apart, and picks the right one for each task by itself.',
              )}
            </Muted>
            <Tabs
              label={t('Your lives in memory')}
              value={life}
              options={[
                { value: ALL, label: t('All') },
                ...tabs.map((tab) => ({ value: tab.id, label: lifeLabel(tab, t) })),
              ]}
              onChange={setChosenLife}
            >
              {list}
            </Tabs>
          </>
        )}
        {tabs.length === 0 && shown.length > 0 && list}
        {forgotten && (
          <div role="status" className={styles.forgotten}>
            <OneLine
              dir={dir}
              title={forgotten.text}
              text={`${t('Forgot')} ${t('“{words}”', { words: forgotten.text })}`}
            />
            <Button size="sm" busy={restore.busy} onClick={() => restore.run(forgotten)}>
              {t('Undo')}
            </Button>
          </div>
        )}
        {problem && (
          <p role="alert" className={styles.error}>
            {t(problem)}
          </p>
        )}
      </div>
    </>
  );
}

function NewFact({ onAdded }: { onAdded: (facts: MemoryFactView[]) => void }) {
  const t = useTranslate();
  const [text, setText] = useState('');
  const add = useAction(async (fact: string) => {
    onAdded(await dorvane.agent.memory.add(fact));
    setText('');
  });
  function submit(event: FormEvent) {
    event.preventDefault();
    if (text.trim()) add.run(text.trim());
  }
  const label = t('Tell it something it should always know');
  return (
    <form className={styles.add} onSubmit={submit}>
      <TextField
        hideLabel
        label={label}
        placeholder={label}
        value={text}
        onChange={setText}
        error={add.error && t(add.error)}
      />
      <Button type="submit" busy={add.busy}>
        {t('Add')}
      </Button>
    </form>
  );
}
