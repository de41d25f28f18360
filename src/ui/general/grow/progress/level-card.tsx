// The level, the five after it, and the look that the mascot earns next.
import { FREEZE_EVERY_LEVELS } from '../../../../shared/grow/play/state.ts';
import type { GrowSnapshot } from '../../../../shared/grow/snapshot.ts';
import { mascotTier, nextMascotTier } from '../../../../shared/mascot/looks.ts';
import { MASCOT_NAME } from '../../../../shared/mascot/moods.ts';
import { Mascot, useStreakMood } from '../../../kit/brand/mascot.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Card } from '../../../kit/layout/card.tsx';
import { Muted } from '../../../kit/layout/page.tsx';
import { grouped } from '../texts.ts';
import { GrowBar, LevelDial } from '../widgets/meters.tsx';
import { FreezeIcon } from '../widgets/streak.tsx';
import styles from './progress.module.css';

const LEVELS_SHOWN = 6;

function WayAhead({ level }: { level: number }) {
  const t = useTranslate();
  return (
    <ol className={styles.way} aria-label={t('The way ahead')}>
      {Array.from({ length: LEVELS_SHOWN }, (_, ahead) => {
        const n = level + ahead;
        const isFreeze = ahead > 0 && n % FREEZE_EVERY_LEVELS === 0;
        return (
          <li
            key={n}
            className="grow-celebrate-in"
            style={{ '--delay': `${ahead * 60}ms` }}
            aria-current={ahead === 0}
          >
            <span
              data-reward={isFreeze || undefined}
              title={t(isFreeze ? 'Level {n}: a streak freeze' : 'Level {n}', { n })}
            >
              {isFreeze ? <FreezeIcon size={16} /> : n}
            </span>
          </li>
        );
      })}
    </ol>
  );
}

function NextLookRow({ snapshot }: { snapshot: GrowSnapshot }) {
  const t = useTranslate();
  const { mood, level } = useStreakMood(snapshot);
  const next = nextMascotTier(level);
  return (
    <div className={styles.look}>
      <Mascot still mood={mood} level={level} size={56} />
      <div className={styles.grows}>
        <strong>{t('{name} the {look}', { name: t(MASCOT_NAME), look: t(mascotTier(level).name) })}</strong>
        <Muted>
          {next
            ? t('New look at level {n}: {look}.', { n: next.fromLevel, look: t(next.name) })
            : t('Every look unlocked.')}
        </Muted>
      </div>
      {next && <Mascot still mood="calm" level={next.fromLevel} size={44} label={t(next.name)} />}
    </div>
  );
}

export function LevelCard({ snapshot }: { snapshot: GrowSnapshot }) {
  const t = useTranslate();
  const { level, progress, need } = snapshot.view.play.level;
  const figures = { xp: grouped(snapshot.view.play.xp.total), need: grouped(need), next: level + 1 };
  return (
    <Card className={styles.card}>
      <div className={styles.beside}>
        <LevelDial level={level} progress={progress} />
        <div className={styles.grows}>
          <h2>{t('Level {n}', { n: level })}</h2>
          <Muted>{t('{xp} XP in all. {need} XP to level {next}.', figures)}</Muted>
        </div>
      </div>
      <GrowBar progress={progress} />
      <WayAhead level={level} />
      <Muted>{t('Every fifth level gives you a streak freeze.')}</Muted>
      <NextLookRow snapshot={snapshot} />
    </Card>
  );
}
