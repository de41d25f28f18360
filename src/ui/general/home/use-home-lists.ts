// The four lists behind Home, read again while the page can be seen.
import { useEffect, useState } from 'react';
import type { ListedRoutine } from '../../../shared/agent/routines/routine.ts';
import type { RunRow } from '../../../shared/agent/run-row.ts';
import { type SavedEntry, startOfWeek } from '../../../shared/agent/time-saved/saved.ts';
import { combinedUndo } from '../../../shared/basics/emitter.ts';
import { localDayKey, SECOND_MS } from '../../../shared/basics/time.ts';
import type { TranscriptEntry } from '../../../shared/data/transcript.ts';
import { addDays, localNoonOf } from '../../../shared/grow/days.ts';
import { dorvane } from '../../kit/bridge.ts';

const REFRESH_MS = 30 * SECOND_MS;

interface Lists {
  history: TranscriptEntry[];
  runs: RunRow[];
  ledger: SavedEntry[];
  routines: ListedRoutine[];
  /** When they were last asked for. */
  now: number;
  /** What was last read of the history begins here. */
  since: number;
}

export interface HomeLists extends Lists {
  isLoading: boolean;
  /** The day that is shown. */
  day: string;
  daysBack: number;
  showDay: (daysBack: number) => void;
  /** Takes an edit that was saved, ahead of the next refresh. */
  onEdited: (id: string, text: string) => void;
}

export function useHomeLists(): HomeLists {
  const [lists, setLists] = useState<Lists>(() => ({
    history: [],
    runs: [],
    ledger: [],
    routines: [],
    now: Date.now(),
    since: Infinity,
  }));
  // Counted back from today, so that a window left open overnight shows the new day.
  const [daysBack, showDay] = useState(0);
  const day = addDays(localDayKey(new Date(lists.now)), -daysBack);
  // The history of years is not needed for one day, and the time saved this week.
  const since = startOfWeek(localNoonOf(day).getTime());

  useEffect(() => {
    const listening = new AbortController();
    const take = (answer: Partial<Lists>) => {
      // An answer for another stretch of days may come late.
      if (!listening.signal.aborted) setLists((held) => ({ ...held, ...answer }));
    };

    // Every answer is taken whole: an entry can change in the middle of a list, by an edit or a recovery.
    function refresh() {
      if (document.hidden) return;
      take({ now: Date.now() });
      void Promise.allSettled([
        dorvane.history.list(since).then((history) => take({ history })),
        dorvane.agent.runs().then((runs) => take({ runs })),
        dorvane.agent.saved().then((ledger) => take({ ledger })),
        dorvane.agent.tasks.list().then((routines) => take({ routines })),
      ]).then(() => take({ since }));
    }

    refresh();
    const timer = setInterval(refresh, REFRESH_MS);
    window.addEventListener('focus', refresh, listening);
    document.addEventListener('visibilitychange', refresh, listening);
    // The streak card moves as soon as something counts; the list beside it should not lag behind.
    const unsubscribe = combinedUndo([
      dorvane.grow.onChanged(refresh),
      dorvane.agent.tasks.onChange(refresh),
    ]);
    return () => {
      clearInterval(timer);
      listening.abort();
      unsubscribe();
    };
  }, [since]);

  function onEdited(id: string, correctedText: string) {
    setLists((held) => ({
      ...held,
      history: held.history.map((entry) => (entry.id === id ? { ...entry, correctedText } : entry)),
    }));
  }

  return { ...lists, isLoading: since < lists.since, day, daysBack, showDay, onEdited };
}
