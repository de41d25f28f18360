// The units in which time is counted. Some words are a fraction before one unit and a number before several: "تلت ساعه"
// is twenty minutes, and "تلت ساعات" three hours.
import { meaning } from '../words/lexicon.ts';
import { either, type Rule } from './rule.ts';

const weekday = either(
  meaning((said) => said.weekday),
  meaning((said) => said.weekdayBeside),
);

/** In "الساعه تسعه يوم الجمعه" nobody counts nine days. */
function unlessWeekday<Value>(rule: Rule<Value>): Rule<Value> {
  return (words, at) => {
    const read = rule(words, at);
    return read && (weekday(words, at)?.next ?? 0) <= read.next ? read : null;
  };
}

export const oneUnit = unlessWeekday(meaning((said) => said.unit));
export const unit = unlessWeekday(meaning((said) => [...said.unit, ...said.units]));
