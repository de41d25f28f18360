// Parts of the day and prayers, by which a time is often told: "this evening", "بعد صلاه العصر".
import type { PartOfDay, Prayer } from '../words/time-words.ts';
import { meaning, word } from '../words/lexicon.ts';
import { aBit, type Length, lengthOfOne } from './length.ts';
import { as, either, inOrder, maybe, notBefore, type Rule } from './rule.ts';

export interface SaidPart {
  part: PartOfDay;
  /** "This evening" is not the next one. */
  today: boolean;
  /** A word like any other, unless another one for a time stands beside it. */
  bare: boolean;
}

const at = word((said) => said.at);
const on = word((said) => said.on);
const near = word((said) => said.near);
const before = word((said) => said.before);
const after = word((said) => said.after);
const by = word((said) => said.by);
const praying = word((said) => said.praying);
const greeting = word((said) => said.greeting);
const plain = meaning((said) => said.part);
const beside = meaning((said) => said.partBeside);
const ofToday = meaning((said) => said.partToday);
const led = meaning((said) => said.partLed);
const prayerName = meaning((said) => said.prayer);
const lead = maybe(either(at, near));
/** "Remind me about lunch with Omar" names no time. */
const atMeal: Rule<true> = (words, from) => (words[from]?.text === 'about' ? null : at(words, from));

export const partOfDay: Rule<SaidPart> = either(
  as(inOrder(lead, ofToday), ([, part]) => ({ part, today: true, bare: false })),
  // "After lunch" has an hour of its own.
  as(plain, (part) => ({ part, today: false, bare: false })),
  as(inOrder(lead, plain), ([, part]) => ({ part, today: false, bare: false })),
  as(inOrder(either(atMeal, before, after), led), ([, part]) => ({ part, today: false, bare: false })),
  notBefore(
    as(inOrder(maybe(either(at, near, on)), beside), ([opened, part]) => ({
      part,
      today: false,
      bare: !opened,
    })),
    greeting,
  ),
);

export interface SaidPrayer {
  prayer: Prayer;
  shift?: { length: Length; side: 1 | -1 };
}

/** «الضهر لما ياذن» is no part of the day. */
export const calledPrayer: Rule<SaidPrayer> = as(inOrder(prayerName, praying), ([name]) => ({
  prayer: name,
}));

/** Of each day: "in the mornings" */
export const partEach: Rule<{ part: SaidPart }> = as(
  inOrder(
    lead,
    meaning((said) => said.partEach),
  ),
  ([, part]) => ({ part: { part, today: false, bare: false } }),
);

/** "بعد العصر ب ربع ساعه", "بعد ما العشا ياذن", "قبل اذان الفجر ب عشرين دقيقه" */
export const prayer: Rule<SaidPrayer> = as(
  inOrder(
    maybe(
      either(
        as(before, () => -1 as const),
        as(after, () => 1 as const),
        as(either(at, near), () => 1 as const),
      ),
    ),
    maybe(praying),
    prayerName,
    maybe(praying),
    maybe(inOrder(by, either(lengthOfOne, aBit))),
  ),
  ([side = 1, , name, , shift]) => ({ prayer: name, ...(shift && { shift: { length: shift[1], side } }) }),
);
