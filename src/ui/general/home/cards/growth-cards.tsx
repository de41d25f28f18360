// The streak at a glance, and today's tip.
import { ArrowRight } from 'lucide-react';
import { STREAK_REMINDER_HOUR } from '../../../../shared/grow/notification-rules.ts';
import type { PlayState } from '../../../../shared/grow/play/state.ts';
import type { GrowSnapshot } from '../../../../shared/grow/snapshot.ts';
import type { SnapshotProps } from '../../../kit/data/use-grow-snapshot.ts';
import { GoalDial } from '../../grow/widgets/meters.tsx';
import { useStreakCount } from '../../grow/widgets/motion.ts';
import { FreezeIcon, StreakEmblem, wasYesterdayFrozen, WeekStrip } from '../../grow/widgets/streak.tsx';
import { Mascot, useStreakMood } from '../../../kit/brand/mascot.tsx';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useIncognito } from '../../../kit/incognito/incognito.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import type { Translate } from '../../../kit/language/phrase.ts';
import { Card } from '../../../kit/layout/card.tsx';
import { Eyebrow, Muted } from '../../../kit/layout/page.tsx';
import { Row } from '../../../kit/layout/stack.tsx';
import { goTo } from '../../../shell/route.ts';
import styles from './cards.module.css';

function streakStatus({ streak, goal }: PlayState, t: Translate): string {
  if (streak.current === 0)
    return streak.lost
      ? t('Your {n}-day streak ended. Start a new one today.', { n: streak.lost.length })
      : t('Use Dorvane today to start a streak.');
  if (streak.activeToday && goal.id === null) return t('Today counts. See you tomorrow?');
  if (streak.activeToday)
    return t(goal.reached ? 'Goal reached. See you tomorrow.' : "Today counts. Keep going for today's goal.");
  // A freeze that is held would cover the day.
  const ends = new Date().getHours() >= STREAK_REMINDER_HOUR && streak.freezes === 0;
  return t(
    ends ? 'Your streak ends at midnight. One dictation keeps it.' : 'Use Dorvane today to keep it going.',
  );
}

function StreakCard({ snapshot }: { snapshot: GrowSnapshot }) {
  const t = useTranslate();
  const { play } = snapshot.view;
  const { streak, goal } = play;
  const { mood, level, line } = useStreakMood(snapshot);
  const days = useStreakCount(streak, 700, 300);
  const [isIncognito] = useIncognito();
  const status = streak.activeToday || !isIncognito ? streakStatus(play, t) : line;
  return (
    <a
      href="#/progress"
      className={styles.streak}
      title={t('Open your progress')}
      data-tour="streak-card"
      data-surface="dark"
    >
      <div className={styles.streakTop}>
        <StreakEmblem
          size={44}
          current={streak.current}
          lit={streak.activeToday}
          frozen={wasYesterdayFrozen(play)}
        />
        <p className={styles.streakCount}>
          <b>{days}</b>
          <span>
            {`${t('day streak')} · ${t('Level {n}', { n: level })}`}
            {streak.freezes > 0 && (
              <span className={styles.freezes}>
                <FreezeIcon size={12} />
                {streak.freezes}
              </span>
            )}
          </span>
        </p>
        <GoalDial value={goal.today} goal={goal.xp} size={56} stroke={5}>
          <b>{goal.today}</b>
          <small>{goal.xp === null ? t('XP') : t('of {n}', { n: goal.xp })}</small>
        </GoalDial>
      </div>
      <WeekStrip week={play.week} compact />
      <div className={styles.mood} title={status}>
        <Mascot still mood={mood} level={level} size={30} surface="dark" label={status} />
        <p>{line}</p>
        <ArrowRight size={15} className="mirrored" aria-hidden />
      </div>
    </a>
  );
}

function TipCard({ snapshot: { tip }, onChange }: SnapshotProps) {
  const t = useTranslate();
  if (!tip) return null;

  const answer = async (outcome: 'opened' | 'dismissed') => {
    await dorvane.grow.tip(tip.id, outcome).then(onChange, () => {});
    if (outcome === 'opened') goTo(tip.route);
  };
  return (
    <Card className={styles.small}>
      <Eyebrow>{t("TODAY'S TIP")}</Eyebrow>
      <div>
        <strong>{tip.title}</strong>
        <Muted>{tip.body}</Muted>
      </div>
      <Row className={styles.tipActions}>
        {tip.route !== 'home' && (
          <Button variant="primary" size="sm" onClick={() => void answer('opened')}>
            {tip.action}
          </Button>
        )}
        <Button size="sm" onClick={() => void answer('dismissed')}>
          {t('Got it')}
        </Button>
      </Row>
    </Card>
  );
}

export function HomeGrowth(props: SnapshotProps) {
  return (
    <>
      <StreakCard snapshot={props.snapshot} />
      <TipCard {...props} />
    </>
  );
}
