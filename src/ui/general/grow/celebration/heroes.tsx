// The pictures at the top of a celebration's steps.
import type { ReactNode } from 'react';
import { CHEST_XP, type PlayState } from '../../../../shared/grow/play/state.ts';
import { checkPath } from '../../../kit/brand/brand-marks.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { tierNumerals } from '../texts.ts';
import { GoalDial, TierPips } from '../widgets/meters.tsx';
import { useAfter, useStreakCount } from '../widgets/motion.ts';
import { FreezeIcon, StreakEmblem, WeekStrip } from '../widgets/streak.tsx';
import styles from './heroes.module.css';

const CHEST_OPENS_AFTER_MS = 520;
const ROLL_AFTER_MS = 420;

export function CelebrateCheck({ size }: { size: number }) {
  return (
    <svg className={styles.check} viewBox="0 0 64 56" width={size} aria-hidden>
      <path className="grow-draw" d={checkPath} pathLength={1} />
    </svg>
  );
}

function PrizeChest({ open, size, children }: { open: boolean; size: number; children: ReactNode }) {
  return (
    <span className={styles.chest} data-open={open || undefined}>
      <span className={styles.prize}>{children}</span>
      <svg viewBox="0 0 96 96" width={size} height={size} aria-hidden>
        <path d="M18 44 H78 V70 a8 8 0 0 1 -8 8 H26 a8 8 0 0 1 -8 -8 Z" />
        <path className={styles.lid} d="M18 40 V32 a10 10 0 0 1 10 -10 H68 a10 10 0 0 1 10 10 V40 Z" />
        <rect className={styles.latch} x={42} y={40} width={12} height={14} rx={3} />
      </svg>
    </span>
  );
}

function NumberRoll({ from, to, size }: { from: number; to: number; size: number }) {
  const hasRolled = useAfter(ROLL_AFTER_MS);
  return (
    <span
      className={styles.roll}
      data-rolled={hasRolled || undefined}
      style={{ blockSize: size, fontSize: Math.round(size * 0.8) }}
      aria-hidden
    >
      <span>{from}</span>
      <span>{to}</span>
    </span>
  );
}

export function StreakDayHero({ play }: { play: PlayState }) {
  const days = useStreakCount(play.streak, 700, 800);
  return (
    <div className={styles.column}>
      <div className={styles.row}>
        <StreakEmblem current={play.streak.current} lit ignite size={96} />
        <b className={styles.figure}>{days}</b>
      </div>
      <WeekStrip week={play.week} play />
    </div>
  );
}

export function GoalHero({ holdsFreeze }: { holdsFreeze: boolean }) {
  const t = useTranslate();
  const isOpen = useAfter(CHEST_OPENS_AFTER_MS);
  return (
    <div className={styles.row}>
      <GoalDial value={1} goal={1} size={84} stroke={8} from={0.7}>
        <CelebrateCheck size={38} />
      </GoalDial>
      <PrizeChest open={isOpen} size={104}>
        {holdsFreeze ? (
          <span role="img" aria-label={t('A streak freeze')}>
            <FreezeIcon size={30} />
          </span>
        ) : (
          `+${CHEST_XP}`
        )}
      </PrizeChest>
    </div>
  );
}

export function LevelHero({ level }: { level: number }) {
  return (
    <GoalDial value={1} goal={1} size={136} stroke={6}>
      <NumberRoll from={level - 1} to={level} size={84} />
    </GoalDial>
  );
}

export function TierHero({ tier }: { tier: number }) {
  return (
    <div className={styles.column}>
      <b className={styles.figure}>{tierNumerals[tier]}</b>
      <TierPips tier={tier} fresh={tier} />
    </div>
  );
}

export function FreezeHero() {
  return (
    <span className={styles.tile}>
      <FreezeIcon size={48} />
    </span>
  );
}
