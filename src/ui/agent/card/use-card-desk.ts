// Follows the desk for the card, and sounds its cues.
import { useCallback, useEffect, useState } from 'react';
import { normaliseAgentDesk } from '../../../shared/agent/normalise-run.ts';
import { dorvane } from '../../kit/bridge.ts';
import { playEarcon } from '../../kit/sound/cue-player.ts';
import { EMPTY_CARD, withDesk, type CardState } from './card-state.ts';
import { DeskCues } from './desk-cues.ts';

export type ChangeCard = (patch: Partial<Pick<CardState, 'chosenId' | 'heldId' | 'pinned' | 'now'>>) => void;

export function useCardDesk(): [CardState, ChangeCard] {
  const [state, setState] = useState(EMPTY_CARD);

  useEffect(() => {
    const cues = new DeskCues();
    let hasDesk = false;
    function take(received: unknown): void {
      hasDesk = true;
      const desk = normaliseAgentDesk(received);
      const now = Date.now();
      setState((before) => withDesk(before, desk, now));
      const cue = cues.next(desk, now);
      if (cue) playEarcon(cue);
    }
    const stopFollowing = dorvane.agent.onDesk(take);
    dorvane.agent.desk().then(
      (desk) => hasDesk || take(desk),
      (error: unknown) => console.error('[receipt] could not read the agent desk:', error),
    );
    return stopFollowing;
  }, []);

  const change = useCallback<ChangeCard>((patch) => {
    const released = patch.chosenId === undefined ? {} : { heldId: null };
    setState((before) => ({ ...before, ...released, ...patch }));
  }, []);
  return [state, change];
}
