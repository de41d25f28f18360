// Pieces of patterns that find dates and times in an answer, whatever the letter case.

export const monthPattern =
  '(?:Jan(?:uary)?|Feb(?:ruary)?|Mar(?:ch)?|Apr(?:il)?|May|June?|July?|Aug(?:ust)?|Sept?(?:ember)?|Oct(?:ober)?|Nov(?:ember)?|Dec(?:ember)?)';

export const weekdayPattern =
  '(?:Mon(?:day)?|Tue(?:s(?:day)?)?|Wed(?:nesday)?|Thu(?:rsday)?|Fri(?:day)?|Sat(?:urday)?|Sun(?:day)?)';

const HALF_OF_DAY = String.raw`\s?[ap]\.?m\b\.?`;

export const timePattern = String.raw`(?:\d{1,2}:\d{2}(?:${HALF_OF_DAY})?|\d{1,2}${HALF_OF_DAY})`;
