// The four lists behind Home, read again while the page can be seen.
import { useEffect, useState } from 'react';
import type { Routine } from '../../../shared/agent/routines/routine.ts';
import type { RunRow } from '../../../shared/agent/run-row.ts';
import type { SavedEntry } from '../../../shared/agent/time-saved/saved.ts';
import { SECOND_MS } from '../../../shared/basics/time.ts';
import type { TranscriptEntry } from '../../../shared/data/transcript.ts';
import { dorvane } from '../../kit/bridge.ts';

const REFRESH_MS = 30 * SECOND_MS;

interface Lists {
  history: TranscriptEntry[];
  runs: RunRow[];
  ledger: SavedEntry[];
  routines: Routine[];
  /** When they were last asked for. */
  now: number;
  isLoading: boolean;
}

export interface HomeLists extends Lists {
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
    isLoading: true,
  }));

  useEffect(() => {
    const take = (answer: Partial<Lists>) => setLists((held) => ({ ...held, ...answer }));

    // Every answer is taken whole: an entry can change in the middle of a list, by an edit or a recovery.
    function refresh() {
      if (document.hidden) return;
      take({ now: Date.now() });
      void Promise.allSettled([
        dorvane.history.list().then((history) => take({ history })),
        dorvane.agent.runs().then((runs) => take({ runs })),
        dorvane.agent.saved().then((ledger) => take({ ledger })),
        dorvane.agent.tasks.list().then((routines) => take({ routines })),
      ]).then(() => take({ isLoading: false }));
    }

    refresh();
    const timer = setInterval(refresh, REFRESH_MS);
    const listening = new AbortController();
    window.addEventListener('focus', refresh, listening);
    document.addEventListener('visibilitychange', refresh, listening);
    // The streak card moves as soon as something counts; the list beside it should not lag behind.
    const unsubscribe = dorvane.grow.onChanged(refresh);
    return () => {
      clearInterval(timer);
      listening.abort();
      unsubscribe();
    };
  }, []);

  function onEdited(id: string, correctedText: string) {
    setLists((held) => ({
      ...held,
      history: held.history.map((entry) => (entry.id === id ? { ...entry, correctedText } : entry)),
    }));
  }

  return { ...lists, onEdited };
}
