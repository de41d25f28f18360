// The units in which time is counted. Some words are a fraction before one unit and a number before several: "تلت ساعه"
// is twenty minutes, and "تلت ساعات" three hours.
import { meaning } from '../words/lexicon.ts';

export const oneUnit = meaning((said) => said.unit);
export const unit = meaning((said) => [...said.unit, ...said.units]);
