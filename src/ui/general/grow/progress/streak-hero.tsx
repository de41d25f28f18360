// The top of the Progress page: the streak and today's goal, and what to do about them.
import { CHEST_XP, type PlayState } from '../../../../shared/grow/play/state.ts';
import type { GrowSnapshot } from '../../../../shared/grow/snapshot.ts';
import { MascotWithLine } from '../../../kit/brand/mascot.tsx';
import { useIncognito } from '../../../kit/incognito/incognito.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import type { Translate } from '../../../kit/language/phrase.ts';
import { Card } from '../../../kit/layout/card.tsx';
import { Eyebrow, Muted } from '../../../kit/layout/page.tsx';
import { goalLabel } from '../texts.ts';
import { GoalDial } from '../widgets/meters.tsx';
import { useCountUp, useStreakCount } from '../widgets/motion.ts';
import { StreakEmblem, wasYesterdayFrozen, WeekStrip } from '../widgets/streak.tsx';
import styles from './streak-hero.module.css';

function goalLine({ xp, today, chest }: PlayState['goal'], t: Translate): string {
  if (chest === 'freeze') return t('Reached. The chest held a streak freeze.');
  if (chest === 'xp') return t('Reached. The chest held {n} XP.', { n: CHEST_XP });
  if (xp === null) return t('Pick a goal below to get a chest each day you reach it.');
  return t('{n} XP to go, then the chest opens.', { n: Math.max(0, xp - today) });
}

function streakLine(play: PlayState, t: Translate): string {
  const { current, lost, activeToday, freezes } = play.streak;
  if (current === 0) {
    return lost
      ? t('Your {n}-day streak ended. Freezes you held are still yours. Start a new one today.', {
          n: lost.length,
        })
      : t('Use Dorvane today to start a streak. A dictation, a task, a question: anything counts.');
  }
  if (wasYesterdayFrozen(play)) {
    if (activeToday) return t('A freeze kept your streak alive yesterday, and today counts. Welcome back.');
    if (freezes === 0) return t('A freeze covered yesterday. Use Dorvane today or the streak ends.');
  }
  return activeToday
    ? t('Today counts. Come back tomorrow to make it {n}.', { n: current + 1 })
    : t("Today isn't counted yet. One dictation before midnight keeps your streak.");
}

export function StreakHero({ snapshot }: { snapshot: GrowSnapshot }) {
  const t = useTranslate();
  const { play, streak } = snapshot.view;
  const { goal } = play;
  const [isIncognito] = useIncognito();
  const days = useStreakCount(streak, 800, 650);
  const todaysXp = useCountUp(goal.today, { delay: 200 });
  return (
    <Card variant="dark" className={styles.hero} data-tour="progress-hero">
      <div className={styles.pair}>
        <StreakEmblem
          size={104}
          current={streak.current}
          lit={streak.activeToday}
          ignite
          frozen={wasYesterdayFrozen(play)}
        />
        <div>
          <p className={styles.streak}>
            <b>{days}</b> {t('day streak')}
          </p>
          {streak.longest > streak.current && (
            <Muted>
              {t(streak.longest === 1 ? 'Longest streak: {n} day' : 'Longest streak: {n} days', {
                n: streak.longest,
              })}
            </Muted>
          )}
        </div>
      </div>
      <div className={styles.pair}>
        <GoalDial value={goal.today} goal={goal.xp} size={112} stroke={9}>
          <b className={styles.xp}>{todaysXp}</b>
          <small>{goal.xp === null ? t('XP today') : t('of {n} XP', { n: goal.xp })}</small>
        </GoalDial>
        <div className={styles.goal}>
          <Eyebrow>{t('Daily goal')}</Eyebrow>
          <h2>{goalLabel(goal.id, t)}</h2>
          <Muted>{goalLine(goal, t)}</Muted>
        </div>
      </div>
      <WeekStrip week={play.week} play />
      {/* In incognito nothing counts, as the mascot says. */}
      {(streak.activeToday || !isIncognito) && <p className={styles.line}>{streakLine(play, t)}</p>}
      <div className={styles.mascot}>
        <MascotWithLine snapshot={snapshot} surface="dark" size={80} />
      </div>
    </Card>
  );
}
