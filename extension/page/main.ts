// Put into a frame before each command. Only the first copy stays, with the numbers that it has given out.
import { errorMessage } from '../../src/shared/basics/errors.ts';
import { PAGE_ACTIONS } from './actions.ts';
import { highestRef, numberAbove } from './elements/refs.ts';
import { noteSecretFields } from './elements/secrets.ts';

globalThis.dorvanePage ??= (action, argument, refFloor) => {
  try {
    numberAbove(refFloor);
    noteSecretFields();
    return { value: PAGE_ACTIONS[action](argument), highestRef: highestRef() };
  } catch (error) {
    return { error: errorMessage(error) };
  }
};
