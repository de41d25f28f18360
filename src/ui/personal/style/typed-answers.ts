// What stands in the fields of the interview, by question. Only "Next" stores an answer.
import { keptState } from '../../kit/data/kept-state.ts';

export const useTypedAnswers = keptState<Readonly<Partial<Record<string, string>>>>({});
