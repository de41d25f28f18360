// "Your day": a line about yesterday and a tip for today.
import { ArrowRight, MessageCircle } from 'lucide-react';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import type { DayCard as Card } from '../../../../shared/grow/day-card/card.ts';
import { localNoonOf } from '../../../../shared/grow/days.ts';
import { localeFor } from '../../../../shared/language/local-times.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useTranslate, useUiLanguage } from '../../../kit/language/language-provider.tsx';
import { Words } from '../../../kit/language/words.tsx';
import { Eyebrow } from '../../../kit/layout/page.tsx';
import { seedAskQuestion } from '../../../personal/ask/hand-over.ts';
import { goTo } from '../../../shell/route.ts';
import { leadsSomewhere } from '../../../shell/views.ts';
import styles from './day-card.module.css';

const REFRESH_MS = 10 * MINUTE_MS;
const DAY_AND_MONTH = { weekday: 'long', day: 'numeric', month: 'long' } as const;

const noteUsed = (use: 'ask' | 'tip') => void dorvane.day.used(use).catch(() => {});

function DayActions({ card }: { card: Card | null }) {
  const t = useTranslate();
  const route = card?.tipRoute;

  function ask() {
    noteUsed('ask');
    seedAskQuestion(t('What did I get done yesterday, and what is still open?'));
  }

  function openTip(page: string) {
    noteUsed('tip');
    goTo(page);
  }

  return (
    <div className={styles.actions}>
      {!card?.isFirst && (
        <Button size="sm" icon={MessageCircle} onClick={ask}>
          {t('Ask about my day')}
        </Button>
      )}
      {card?.tipAction && route && route !== 'home' && leadsSomewhere(route) && (
        <Button size="sm" onClick={() => openTip(route)}>
          {card.tipAction}
          <ArrowRight size={14} className="mirrored" aria-hidden />
        </Button>
      )}
    </div>
  );
}

export function DayCard() {
  const t = useTranslate();
  const { code } = useUiLanguage();
  const locale = localeFor(code, 'en-GB');
  const { data: state } = useBridgeData(() => dorvane.day.get(), {
    key: code,
    follow: dorvane.day.onChanged,
    onFocus: true,
    everyMs: REFRESH_MS,
  });
  const held = state?.card ?? null;
  // The local card is not shown for a moment only to be replaced.
  const isLoading = !state || (state.writing && held?.source !== 'model');
  const card = isLoading ? null : held;
  return (
    <section className={styles.card} aria-label={t('Your day')} aria-busy={isLoading}>
      <div className={styles.yesterday}>
        <Eyebrow>
          {t(held?.isFirst ? 'Your day' : 'Yesterday')}
          {held && !held.isFirst && ` · ${localNoonOf(held.day).toLocaleDateString(locale, DAY_AND_MONTH)}`}
        </Eyebrow>
        <div className={styles.quoted}>
          <span className={`${styles.mark} mirrored`} aria-hidden>
            “
          </span>
          {card ? (
            <Words as="blockquote" key={card.quote} className={styles.quote} text={card.quote} />
          ) : (
            <div className={styles.placeholder} role="img" aria-label={t('Writing your day…')} />
          )}
        </div>
      </div>
      <div className={styles.today}>
        <Eyebrow>{t('For today')}</Eyebrow>
        {card ? (
          <div className={styles.tip}>
            {card.tipTitle && <strong>{card.tipTitle}</strong>}
            <p>{card.tip}</p>
          </div>
        ) : (
          <div className={styles.placeholder} />
        )}
        <DayActions card={card} />
      </div>
    </section>
  );
}
