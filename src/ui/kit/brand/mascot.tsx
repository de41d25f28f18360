// The mascot on a page, moving by its mood; and the mascot saying how the streak stands.
import { useMemo } from 'react';
import { mascotSvg, type MascotOptions } from '../../../shared/mascot/drawing.ts';
import { mascotTier } from '../../../shared/mascot/looks.ts';
import {
  AGENT_MASCOT_NAME,
  MASCOT_NAME,
  mascotMood,
  MOOD_LINES,
  moodDays,
  type MascotMood,
  type StreakFacts,
} from '../../../shared/mascot/moods.ts';
import { useEmptyText } from '../incognito/incognito.tsx';
import { useTranslate } from '../language/language-provider.tsx';
import { classNames } from '../styles/class-names.ts';
import './mascot.css';

interface MascotProps extends Omit<MascotOptions, 'title'> {
  mood: MascotMood;
  level?: number;
  /** The body rests; the eyes and the rest go on moving. */
  still?: boolean;
  label?: string;
}

export function Mascot({ mood, level, size = 96, surface, still, label, character, look }: MascotProps) {
  const t = useTranslate();
  const title = label ?? t(character === 'kit' || look ? AGENT_MASCOT_NAME : MASCOT_NAME);
  const body = look?.body;
  const wear = look?.wear;
  // New markup restarts every animation, so it is built only when the drawing changes.
  const markup = useMemo(() => {
    const sameLook = body && wear !== undefined ? { body, wear } : undefined;
    return { __html: mascotSvg(mood, level, { size, surface, title, character, look: sameLook }) };
  }, [mood, level, size, surface, title, character, body, wear]);
  return (
    <span
      className={classNames('mascot', `mascot-${mood}`, still && 'mascot-still')}
      style={{ inlineSize: size, blockSize: size }}
      dangerouslySetInnerHTML={markup}
    />
  );
}

/** What the mascot reads of a growth snapshot. */
interface StreakSnapshot {
  view: { play: { streak: StreakFacts; today: string; level: { level: number } } };
}

interface StreakMood {
  mood: MascotMood;
  level: number;
  line: string;
  days: number;
}

export function useStreakMood(snapshot: StreakSnapshot | null | undefined): StreakMood {
  const t = useTranslate();
  const play = snapshot?.view.play;
  const mood = play ? mascotMood({ ...play.streak, today: play.today, hour: localHour() }) : 'calm';
  const usual = MOOD_LINES[mood];
  // Before a day counts it calls for something that does, and nothing does in incognito.
  const call = useEmptyText(usual);
  if (!play) return { mood, level: 1, line: t(usual), days: 0 };
  const { streak, level } = play;
  const days = moodDays(mood, streak);
  return { mood, level: level.level, line: t(streak.activeToday ? usual : call, { n: days }), days };
}

function localHour(): number {
  return new Date().getHours();
}

interface MascotWithLineProps extends Pick<MascotOptions, 'surface' | 'size'> {
  snapshot: StreakSnapshot | null | undefined;
}

export function MascotWithLine({ snapshot, surface = 'light', size = 88 }: MascotWithLineProps) {
  const t = useTranslate();
  const { mood, level, line } = useStreakMood(snapshot);
  const label = t('{name}, {look}', { name: t(MASCOT_NAME), look: t(mascotTier(level).name) });
  return (
    <div className="mascot-row" data-tour="mascot" data-surface={surface}>
      <Mascot {...{ mood, level, size, surface, label }} />
      <p className="mascot-bubble" aria-live="polite">
        {line}
      </p>
    </div>
  );
}
