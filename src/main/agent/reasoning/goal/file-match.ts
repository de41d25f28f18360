// Which file a condition speaks of: by its name, or by what kind of file it is.
import { searchForm } from '../../../../shared/language/search.ts';
import { either, wholeWords } from '../../../../shared/text/phrases.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';

/** The words for a kind of file, and the endings of such files. */
const KINDS: readonly (readonly [words: RegExp, endings: string])[] = [
  [wholeWords('videos?|clips?|films?|movies?'), 'mp4|mov|mkv|webm|avi|m4v|gif'],
  [wholeWords('pictures?|images?|photos?|screenshots?'), 'png|jpe?g|gif|webp|heic|bmp|svg|tiff?'],
  [wholeWords('songs?|audio|music|podcasts?'), 'mp3|wav|m4a|flac|ogg|opus|aac'],
  [wholeWords('subtitles?'), 'srt|vtt|ass'],
  [wholeWords('pdfs?'), 'pdf'],
  [wholeWords('spreadsheets?|workbooks?|excel'), 'xlsx?|xlsm|ods|csv|tsv'],
  [wholeWords('presentations?|slides?'), 'pptx?|odp|pdf'],
  [wholeWords('word (?:documents?|files?|reports?|docs?)'), 'docx?|odt|rtf'],
];
const OTHERS = 'txt|md|html?|json|xml|zip|7z|rar|ics|vcf|log|ya?ml|py|js|ts|css|exe|msi';

const ENDING = either(...KINDS.map(([, endings]) => endings), OTHERS);
const FILE_NAME = new RegExp(String.raw`[^\s"'“”«»]\.${ENDING}(?![\p{L}\p{N}])`, 'iu');
/** "The totals of expenses.csv": it was there before. */
const SOURCE = new RegExp(
  String.raw`(?<!\p{L})${either('of|from|using|per|according to|based on|like|من|حسب')}\s(?:[^\s,.]+\s){0,3}?\S+\.${ENDING}(?![\p{L}\p{N}])`,
  'giu',
);
const WHOLE_NAME = String.raw`[^\s\\/"'“”«»,،;]+\.${ENDING}(?![\p{L}\p{N}])`;
const PLACED_NAME = String.raw`["'“«]?(?:[^\s"'“”«»,،;]*[\\/])?${WHOLE_NAME}["'”»]?`;
const AND = String.raw`(?:\s*[,،]\s*(?:and\s+)?|\s+and\s+|\s+و\s*)`;
/** "totals.txt, advice.txt and plan.md". What is left of a list of sources begins with its "and". */
const NAME_LIST = new RegExp(
  String.raw`(?<![^\s"'“«(])(?<!${AND})${PLACED_NAME}(?:${AND}${PLACED_NAME})+`,
  'iu',
);
const COPY_COUNTER = /\s*\(\d+\)(?=\.\w+$)/;

export function namesFile(text: string): boolean {
  return FILE_NAME.test(text);
}

/** The condition without the files that were only its source. */
export const withoutSources = (condition: string) => condition.replace(SOURCE, ' ');

const namesIn = (text: string): string[] => text.toLowerCase().match(new RegExp(WHOLE_NAME, 'giu')) ?? [];

const kindsIn = (text: string) => KINDS.filter(([words]) => words.test(text));

/** "A list of songs" is a list, and "the video with music" a video. */
const thingIn = (condition: string) => condition.split(/\s(?:with|of|about|from|for)\s/i)[0] ?? '';

/** Whether a condition wants a file by a name, or else of a kind, that the other does not have. */
export function wantsAnotherFile(condition: string, other: string): boolean {
  const names = namesIn(withoutSources(condition));
  const known = namesIn(withoutSources(other));
  if (names.length > 0) return names.some((name) => !known.includes(name));
  if (known.length > 0)
    return filesWanted(condition).some((wanted) => !known.some((name) => isWantedFile(wanted, name)));
  const knownKinds = kindsIn(thingIn(other));
  return kindsIn(thingIn(condition)).some((kind) => !knownKinds.includes(kind));
}

const VERB = wholeWords('is|are|was|were|has|have|exists?');

/** "A PDF and a spreadsheet are saved", but not "the slides and the music are saved as a video". */
function kindsListed(condition: string): string[] {
  const things = thingIn(condition).split(new RegExp(AND, 'iu'));
  const isListed = (thing: string, index: number) =>
    /^(?:an?|the|my|your)\s/i.test(thing) &&
    kindsIn(thing).length === 1 &&
    (index === things.length - 1 || !VERB.test(thing));
  return things.length > 1 && things.every(isListed) ? things : [];
}

/** What a condition wants to be there: each file of a list, or else whatever it speaks of. */
export function filesWanted(condition: string): string[] {
  const wanted = withoutSources(collapseSpaces(condition));
  const [list] = NAME_LIST.exec(wanted) ?? [];
  if (list) return namesIn(list);
  const kinds = namesFile(wanted) ? [] : kindsListed(wanted);
  return kinds.length > 0 ? kinds : [condition];
}

/** Whether a file can be the one that the condition wants. One that says nothing of it takes any. */
export function isWantedFile(condition: string, fileName: string): boolean {
  const wanted = withoutSources(condition).toLowerCase();
  const name = fileName.toLowerCase();
  const isNamed = (file: string) => searchForm(wanted).includes(searchForm(file));
  if (isNamed(name) || isNamed(name.replace(COPY_COUNTER, ''))) return true;
  if (namesFile(wanted)) return false;
  // "The slides saved as a PDF" are a PDF, and "the video with music" is a video.
  const parts = [
    /(?<!\p{L})as (.*)/u.exec(wanted)?.[1] ?? '',
    wanted.split(/\s(?:with|مع)\s/)[0] ?? '',
    wanted,
  ];
  const kinds = parts.map(kindsIn).find(({ length }) => length > 0) ?? [];
  return (
    kinds.length === 0 ||
    kinds.some(([, endings]) => new RegExp(String.raw`\.${either(endings)}$`).test(name))
  );
}
