// What looks like the length of a video in a request and is none: "the 80s", "the over 60s", and "5 seconds each" for its
// scenes.

const OF_A_TIME = [
  'music|songs?|hits|pop|rock|disco|bands?|fashion|styles?|films?|movies?|cinema|tv|shows?|cartoons?|games?',
  'toys?|cars?|design|art|culture|nostalgia|trends?|kids?|tech|technology|computers?',
].join('|');

const DECADE = new RegExp(
  String.raw`\b\d{4}['’]?s\b|(?:\bthe\s+(?:(?:early|mid|late)[\s-]+)?['’]?|['’])\d0['’]?s\b|\b[2-9]0['’]?s(?=\s+(?:${OF_A_TIME})\b)`,
  'gi',
);

/** People of an age. "Keep it under 30s" is a length: somebody has to be spoken of. */
const AGE_GROUP =
  /(?:\b(?:the|our|my|your|their|his|her|for|from|with|by)\s+(?:under|over)\s+|\b(?:under|over)-)\d{1,2}['’]?s\b/gi;

const SECONDS = String.raw`\d+(?:\.\d+)?\s*-?\s*(?:(?:s|secs?|seconds?)\b|ثاني[ةه]|ثواني|ثوان)`;
/** "كل الصور" are all of them together. */
const EACH = String.raw`(?:\b(?:each|every|per)\b|(?<!\p{L})ل?كل(?=\s+(?!ال)))`;
const OF_EACH = new RegExp(
  String.raw`${EACH}(?:\s+(?!in\b|videos?\b)[\p{L}'’]+){0,4}\s+${SECONDS}|${SECONDS}\s+(?:(?:for|on)\s+)?(?:${EACH}|apiece\b)`,
  'giu',
);

/** The text with blanks in place of them, so that everything else keeps its position. */
export function withoutOtherTimes(text: string): string {
  const blank = (time: string) => ' '.repeat(time.length);
  return text.replace(DECADE, blank).replace(AGE_GROUP, blank).replace(OF_EACH, blank);
}
