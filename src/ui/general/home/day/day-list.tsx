// One day of what was typed and done, and the way to the days before it.
import { ChevronLeft, ChevronRight } from 'lucide-react';
import { useMemo } from 'react';
import { localNoonOf } from '../../../../shared/grow/days.ts';
import { localeFor } from '../../../../shared/language/local-times.ts';
import { BrandMarkTwoTone } from '../../../kit/brand/brand-marks.tsx';
import { dorvane } from '../../../kit/bridge.ts';
import { IconButton } from '../../../kit/controls/button.tsx';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useCorrectionsTeach } from '../../../kit/data/use-corrections-teach.ts';
import { useCanSay } from '../../../kit/data/what-works.tsx';
import { useEmptyText } from '../../../kit/incognito/incognito.tsx';
import { useTranslate, useUiLanguage } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { List } from '../../../kit/layout/card.tsx';
import { Section } from '../../../kit/layout/page.tsx';
import { Row } from '../../../kit/layout/stack.tsx';
import { isBusy } from '../../../agent/agent-page/task-items.ts';
import { entriesOfDay } from '../figures.ts';
import type { HomeLists } from '../use-home-lists.ts';
import styles from './day.module.css';
import { HomeDictationRow } from './dictation-row.tsx';
import { HomeRunRow } from './run-row.tsx';

const WHOLE_DATE = { weekday: 'long', day: 'numeric', month: 'long', year: 'numeric' } as const;

export function DayList({ lists }: { lists: HomeLists }) {
  const t = useTranslate();
  const canSay = useCanSay();
  const teaches = useCorrectionsTeach();
  const nothingToday = useEmptyText(
    canSay
      ? phrase(
          'Nothing here today. Use your shortcut and say something — it lands here either way, typed or done.',
        )
      : phrase('Nothing here today. What you dictate, and what the agent does, lands here.'),
  );
  const { code } = useUiLanguage();
  const { data: desk } = useBridgeData(() => dorvane.agent.desk(), { follow: dorvane.agent.onDesk });
  const { history, runs, isLoading, day, daysBack, showDay, onEdited } = lists;
  const entries = useMemo(() => entriesOfDay(day, history, runs), [day, history, runs]);
  const title =
    [t('Today'), t('Yesterday')][daysBack] ??
    localNoonOf(day).toLocaleDateString(localeFor(code), WHOLE_DATE);

  const browser = (
    <Row gap={1} role="group" aria-label={t('Browse days')}>
      <IconButton label={t('Previous day')} onClick={() => showDay(daysBack + 1)}>
        <ChevronLeft size={16} className="mirrored" aria-hidden />
      </IconButton>
      <IconButton label={t('Next day')} disabled={daysBack === 0} onClick={() => showDay(daysBack - 1)}>
        <ChevronRight size={16} className="mirrored" aria-hidden />
      </IconButton>
    </Row>
  );
  return (
    <Section title={title} actions={browser} className={styles.day} aria-busy={isLoading}>
      {entries.length > 0 && (
        <List>
          {entries.map((item) =>
            item.kind === 'typed' ? (
              <HomeDictationRow
                key={item.entry.id}
                at={item.at}
                entry={item.entry}
                teaches={teaches}
                onEdited={onEdited}
              />
            ) : (
              <HomeRunRow
                key={item.run.id}
                at={item.at}
                run={item.run}
                goesOn={desk?.runs.some((view) => view.partOf === item.run.id && isBusy(view)) === true}
              />
            ),
          )}
        </List>
      )}
      {entries.length === 0 && !isLoading && (
        <div className={styles.empty}>
          <BrandMarkTwoTone size={44} />
          <p>{t(daysBack === 0 ? nothingToday : 'Nothing recorded on this day.')}</p>
        </div>
      )}
    </Section>
  );
}
