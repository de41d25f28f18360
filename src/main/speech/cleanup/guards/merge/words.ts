// The classes of small words by which a change is judged.
import { keySet } from '../tokens.ts';

/** They join other words, and a sentence can do without one or with another. */
export const JOINING_WORDS = keySet(
  'a an the is are am be of to in on at for and but that it there then which who do does have has had oclock',
  'و ان انه انها هو هي في ال ل ب ف',
);

/** One of these may go where the same stands nearby: "he takes metformin and he is allergic". */
export const SMALL_WORDS = keySet(
  `i you he she we they me him her us them my your his its our their this these those was were did will would can could
  should with from or if when what as by up out about into`,
  'انا انت احنا هم كان كنت كانت من علي عن الي مع اللي لو ممكن عايز لازم',
);

export const SUBJECTS = keySet('i we you he she it they this there that انا احنا هو هي هم');
export const THANKS = /^(?:thank|thanks|شكرا|متشكر|مشكور)$/;
