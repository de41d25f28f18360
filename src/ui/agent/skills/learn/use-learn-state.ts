// The state of the session in which a job is shown, as it changes, and how its time is written.
import { LEARN_AT_REST, type LearnState } from '../../../../shared/agent/skills/learn-session.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';

export { stopwatch as elapsedClock } from '../../../../shared/basics/time.ts';

const arrived = (state: LearnState) => ({ state, at: Date.now() });

/** With the time at which the state arrived, from which a clock can go on. */
export function useTimedLearnState(): { state: LearnState; at: number } {
  const { data } = useBridgeData(async () => arrived(await dorvane.learn.state()), {
    follow: (listener) => dorvane.learn.onState((state) => listener(arrived(state))),
  });
  return data ?? { state: LEARN_AT_REST, at: 0 };
}

export const useLearnState = (): LearnState => useTimedLearnState().state;
