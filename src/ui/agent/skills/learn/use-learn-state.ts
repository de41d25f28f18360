// The state of the session in which a job is shown, as it changes.
import { LEARN_AT_REST, type LearnState } from '../../../../shared/agent/skills/learn-session.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';

const arrived = (state: LearnState) => ({ state, at: Date.now() });

/** With the time at which the state arrived, from which a clock can go on. */
export function useTimedLearnState(): { state: LearnState; at: number } {
  const { data } = useBridgeData(async () => arrived(await dorvane.learn.state()), {
    follow: (listener) => dorvane.learn.onState((state) => listener(arrived(state))),
  });
  return data ?? { state: LEARN_AT_REST, at: 0 };
}

export const useLearnState = (): LearnState => useTimedLearnState().state;

/** 65,000 gives "1:05", and 3,725,000 "1:02:05". */
export function elapsedClock(ms: number): string {
  const seconds = Math.max(0, Math.floor(ms / SECOND_MS));
  const hours = Math.floor(seconds / 3600);
  const minutes = Math.floor(seconds / 60) % 60;
  const twoDigits = (value: number) => String(value).padStart(2, '0');
  const start = hours > 0 ? `${hours}:${twoDigits(minutes)}` : String(minutes);
  return `${start}:${twoDigits(seconds % 60)}`;
}
