// Live previews and spoken requests are transcribed one at a time.
import { oneAtATime } from '../../shared/basics/in-turn.ts';

export const enqueueTranscribe = oneAtATime();
