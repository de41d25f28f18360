// What is said during the day and what goes wrong, all of it decided beforehand by the seed.

export const DICTATIONS = 300;
export const RUNS = 50;
export const ERRANDS = 10;
const SENTENCES_PER_ERRAND = 6;

/** How many dictations meet each fault. The others meet none. */
const DICTATION_FAULTS = {
  'speech: 503 once': 10,
  'speech: 429 once': 4,
  'speech: connection cut once': 6,
  'speech: nonsense once': 4,
  'speech: silent once': 6,
  'speech: half an answer once': 3,
  'speech: down': 10,
  'speech: down for the first piece': 5,
  'speech: down for the last piece': 5,
  // These two take a quarter of a minute each.
  'speech: silent': 1,
  'speech: half answers': 1,
  'clean-up: 500': 5,
  'clean-up: cut off': 5,
  'clean-up: silent': 4,
  // Restarts that follow each other within a minute wait twice as long each time.
  'local API killed': 2,
  'grammar checker killed': 5,
  'helper killed while speaking': 3,
  'helper killed in the paste': 3,
  'bar crashes while speaking': 5,
  'bar crashes while transcribing': 5,
  'main window crashes': 2,
  discarded: 8,
};

const RUN_FAULTS = {
  '503 once': 5,
  'stream cut once': 4,
  'nonsense once': 3,
  'silent once': 2,
  'stream stalls once': 1,
  'provider down': 2,
  'local API killed': 1,
  'document reader killed': 3,
  'card crashes': 3,
  stopped: 4,
};

export type DictationFault = keyof typeof DICTATION_FAULTS | 'none';
export type RunFault = keyof typeof RUN_FAULTS | 'none';

/** These mean nothing for a dictation of one piece. */
const NEEDS_PIECES: readonly DictationFault[] = [
  'speech: down for the first piece',
  'speech: down for the last piece',
  'bar crashes while speaking',
  'discarded',
];

export interface PlannedDictation {
  number: number;
  fault: DictationFault;
  /** The numbers of its sentences, one for each piece. No other dictation has them. */
  sentences: number[];
  /** The last piece goes up during a pause, before the key. */
  endsInPause: boolean;
  cleanedByModel: boolean;
  /** How long the provider takes over each piece, and the other program over the paste. */
  latencyMs: number;
}

export interface PlannedRun {
  number: number;
  fault: RunFault;
  /** How many ordinary turns come before the fault. */
  faultAfter: number;
}

export interface PlannedErrand {
  number: number;
  /** What is said in its meeting. The first is also what its note is about. */
  sentences: number[];
}

export interface DayPlan {
  dictations: PlannedDictation[];
  runs: PlannedRun[];
  errands: PlannedErrand[];
}

/** Answers whole numbers below the one it is given. */
type Dice = (sides: number) => number;

function diceOf(seed: number): Dice {
  let state = seed >>> 0;
  return (sides) => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0;
    return Math.floor((state / 2 ** 32) * sides);
  };
}

function deal<Fault extends string>(counts: Record<Fault, number>, total: number, roll: Dice) {
  const deck: (Fault | 'none')[] = [];
  for (const fault in counts) deck.push(...Array.from({ length: counts[fault] }, () => fault));
  while (deck.length < total) deck.push('none');
  return Array.from({ length: total }).flatMap(() => deck.splice(roll(deck.length), 1));
}

export function planDay(seed: number): DayPlan {
  const roll = diceOf(seed);
  let nextSentence = 0;
  const dictations = deal(DICTATION_FAULTS, DICTATIONS, roll).map((fault, number) => {
    const pieces = NEEDS_PIECES.includes(fault) || roll(3) === 0 ? 2 + roll(3) : 1;
    return {
      number,
      fault,
      sentences: Array.from({ length: pieces }, () => nextSentence++),
      endsInPause: roll(4) === 0,
      cleanedByModel: fault.startsWith('clean-up') || roll(3) === 0,
      latencyMs: 5 + roll(60),
    };
  });
  const runs = deal(RUN_FAULTS, RUNS, roll).map((fault, number) => ({ number, fault, faultAfter: roll(3) }));
  const errands = Array.from({ length: ERRANDS }, (_, number) => ({
    number,
    sentences: Array.from({ length: SENTENCES_PER_ERRAND }, () => nextSentence++),
  }));
  return { dictations, runs, errands };
}
