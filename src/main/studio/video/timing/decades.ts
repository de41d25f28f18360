// "The 80s" are a time past, and no length of a video.

const OF_A_TIME = [
  'music|songs?|hits|pop|rock|disco|bands?|fashion|styles?|films?|movies?|cinema|tv|shows?|cartoons?|games?',
  'toys?|cars?|design|art|culture|nostalgia|trends?|kids?|tech|technology|computers?',
].join('|');

const DECADE = new RegExp(
  String.raw`\b\d{4}['’]?s\b|(?:\bthe\s+(?:(?:early|mid|late)[\s-]+)?['’]?|['’])\d0['’]?s\b|\b[2-9]0['’]?s(?=\s+(?:${OF_A_TIME})\b)`,
  'gi',
);

/** The text with blanks in place of its decades, so that everything else keeps its position. */
export function withoutDecades(text: string): string {
  return text.replace(DECADE, (decade) => ' '.repeat(decade.length));
}
