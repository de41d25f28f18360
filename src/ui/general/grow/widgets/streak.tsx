// The streak, drawn: its emblem, its week and its freezes.
import { Snowflake } from 'lucide-react';
import { addDays, localNoonOf } from '../../../../shared/grow/days.ts';
import type { PlayState, WeekDay } from '../../../../shared/grow/play/state.ts';
import { localeFor } from '../../../../shared/language/local-times.ts';
import { CheckMark, checkPath } from '../../../kit/brand/brand-marks.tsx';
import { useTranslate, useUiLanguage } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { classNames } from '../../../kit/styles/class-names.ts';
import './widgets.css';

/** A longer streak leaves more echoes behind its check. The farthest is drawn first. */
const ECHOES = [
  { depth: 3, fromDays: 30, opacity: 0.12 },
  { depth: 2, fromDays: 7, opacity: 0.24 },
  { depth: 1, fromDays: 2, opacity: 0.42 },
];

const DAY_TOOLTIPS: Record<WeekDay['state'], string> = {
  active: phrase('Used'),
  frozen: phrase('Covered by a freeze'),
  today: phrase('Today'),
  upcoming: phrase('Still to come'),
  missed: phrase('Missed'),
};

export function wasYesterdayFrozen({ streak, today }: PlayState): boolean {
  return streak.frozen.includes(addDays(today, -1));
}

export function FreezeIcon({ size = 14 }: { size?: number }) {
  return <Snowflake size={size} strokeWidth={2.2} aria-hidden />;
}

interface StreakEmblemProps {
  current: number;
  lit: boolean;
  size?: number;
  ignite?: boolean;
  frozen?: boolean;
}

export function StreakEmblem({ current, lit, size = 72, ignite, frozen }: StreakEmblemProps) {
  const state = lit ? 'lit' : current > 0 ? 'waiting' : 'cold';
  return (
    <span
      className={classNames('grow-emblem', `grow-emblem-${state}`, ignite && lit && 'grow-emblem-ignite')}
      style={{ inlineSize: size, blockSize: size }}
      aria-hidden
    >
      <svg viewBox="0 0 76 76">
        {ECHOES.filter(({ fromDays }) => current >= fromDays).map(({ depth, opacity }) => (
          <g key={depth} transform={`translate(${7 - 4 * depth} ${13 - 5 * depth})`}>
            <path className="grow-emblem-echo" d={checkPath} style={{ opacity, '--index': depth - 1 }} />
          </g>
        ))}
        <path className="grow-emblem-check" d={checkPath} transform="translate(7 13)" pathLength={1} />
      </svg>
      {frozen && (
        <span className="grow-emblem-frost">
          <FreezeIcon size={Math.round(size * 0.22)} />
        </span>
      )}
    </span>
  );
}

export function WeekStrip({
  week,
  play,
  compact,
}: {
  week: readonly WeekDay[];
  play?: boolean;
  compact?: boolean;
}) {
  const t = useTranslate();
  const weekday = new Intl.DateTimeFormat(localeFor(useUiLanguage().code, 'en-GB'), { weekday: 'narrow' });
  return (
    <ol
      className={classNames('grow-week', play && 'grow-week-play', compact && 'grow-week-compact')}
      aria-label={t('This week')}
    >
      {week.map(({ day, state, goal }, index) => (
        <li key={day} title={t(DAY_TOOLTIPS[state])} style={{ '--index': index }}>
          <span className={`grow-day grow-day-${state}`}>
            {state === 'active' && <CheckMark size={compact ? 12 : 14} />}
            {state === 'frozen' && <FreezeIcon size={compact ? 12 : 15} />}
          </span>
          {weekday.format(localNoonOf(day))}
          {goal ? (
            <span className="grow-goal-dot" data-met role="img" aria-label={t('Daily goal reached')} />
          ) : (
            <span className="grow-goal-dot" />
          )}
        </li>
      ))}
    </ol>
  );
}

export function FreezeSlots({ held, max, size = 34 }: { held: number; max: number; size?: number }) {
  return (
    <span className="grow-freezes" aria-hidden>
      {Array.from({ length: max }, (_, index) => (
        <span key={index} data-held={index < held || undefined} style={{ inlineSize: size, blockSize: size }}>
          <FreezeIcon size={size / 2} />
        </span>
      ))}
    </span>
  );
}
