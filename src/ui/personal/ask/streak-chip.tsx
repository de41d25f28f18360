// How the user's streak stands, on the Ask and Study pages.
import { Flame, GraduationCap } from 'lucide-react';
import { useState } from 'react';
import { studyStreak } from '../../../shared/grow/study-streak.ts';
import { Mascot, useStreakMood } from '../../kit/brand/mascot.tsx';
import { useGrowSnapshot } from '../../kit/data/use-grow-snapshot.ts';
import { useWindowEvent } from '../../kit/data/use-window-event.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { readStudyDays, studyDayEvent } from './hand-over.ts';
import styles from './streak-chip.module.css';

export function StreakChip({ study }: { study: boolean }) {
  const t = useTranslate();
  const [snapshot] = useGrowSnapshot();
  const { mood, level, line } = useStreakMood(snapshot);
  const [days, setDays] = useState(readStudyDays);
  useWindowEvent(studyDayEvent, () => setDays(readStudyDays()));
  if (!snapshot) return null;

  const { streak, today } = snapshot.view.play;
  const studied = studyStreak(days, today);
  const count = study ? studied.current : streak.current;
  const counts = study ? studied.studiedToday : streak.activeToday;
  const running = t(study ? '{n}-day study streak' : '{n}-day streak', { n: count });
  const name = count > 0 ? running : t(study ? 'No study streak' : 'No streak');
  const Icon = study ? GraduationCap : Flame;
  return (
    <a
      href="#/progress"
      className={styles.chip}
      title={`${name}. ${line}`}
      data-surface={counts ? 'dark' : undefined}
      data-counts={counts || undefined}
    >
      <Mascot mood={mood} level={level} size={22} surface={counts ? 'dark' : 'light'} still />
      <Icon size={15} aria-hidden />
      <span aria-hidden>{count}</span>
      <span className="visually-hidden">{name}</span>
    </a>
  );
}

/** It greets whoever comes to ask, so it looks neither sad nor sleepy. */
export function StudyMascot() {
  const [snapshot] = useGrowSnapshot();
  const { mood, level } = useStreakMood(snapshot);
  return <Mascot mood={mood === 'sad' || mood === 'sleepy' ? 'calm' : mood} level={level} size={84} />;
}
