// What something is called says nothing of the work: "replies.txt" sends nothing, and the Invoices folder bills nobody.
// Nor does what comes below the request to be worked with. Whatever decides by the words of a request leaves both out.
import { KNOWN_FOLDERS } from '../../../core/files/known-folders.ts';
import { blankOut, either } from '../../../../shared/text/phrases.ts';

const ENDING = either(
  'docx?|od[tsp]|rtf|pdf|xls[xm]?|pptx?|txt|md|json|html?|zip|log',
  'jpe?g|png|gif|heic|webp|mp[34]|m4a|wav|mov|mkv|webm|bat|cmd|ps1|sh|js|ts|py',
);
const IN_NAME = String.raw`[^\s"'“”«»(),،;!?؟]`;
/** An ending stays that tells by which program a file is worked on. Any program reads a table of values. */
const FILE = new RegExp(
  String.raw`(?<!${IN_NAME})${IN_NAME}+(?:(?=\.${ENDING}(?![\p{L}\p{N}]))|\.[ct]sv(?![\p{L}\p{N}]))`,
  'giu',
);
const PATH = /(?<!\S)(?:~|\.|[a-z]:)?[\\/]\S+/gi;
/** "share-the-bill", "order_form" */
const JOINED = /\b\w+(?:(?:-\w+){2,}|_\w+)/g;
const FOLDER = /(?<![\p{L}\p{N}])[\p{L}\p{N}]+(?= folder\b)/giu;

/** The first paragraph, with the next where it is as short as a greeting. */
const OPENING = /^\s*(?:\S+\s+){7}\S[^]*?(?=\n[^\S\n]*\n|$)/;

/** What is to be typed or written somewhere asks nothing of the agent, whatever it says. */
export const QUOTED = /"[^"]{12,}"|“[^”]{12,}”|«[^»]{12,}»/g;

/** A request without its material: the notes, prices or dates that a document is to be made of. */
export const withoutMaterial = (request: string): string =>
  blankOut(OPENING.exec(request)?.[0] ?? request, QUOTED);

const VIDEO = String.raw`(?<!\p{L})(?:videos?|clips?|reels?|shorts?|mp4|mov|(?:ال)?فيديو)(?!\p{L})`;
const GOES_ON = String.raw`(?:and|then|on|in|at|from|to|with|على|في|و\p{L}+)(?!\p{L})`;
/** "Square for Facebook", "a clip for our Instagram story": nobody is to go to where a video will be seen. */
const SEEN_AT = new RegExp(
  String.raw`(?<!\p{L})(?:for|عشان|علشان)(?<=${VIDEO}[^.!?؟;\n]{0,120})(?:\s+(?!${GOES_ON})[^\s.,،:;!?؟]+){1,4}`,
  'giu',
);

export const withoutNames = (request: string): string =>
  [FILE, PATH, JOINED, FOLDER, SEEN_AT].reduce(blankOut, request).replace(/ {2,}/g, ' ');

const PLACE = new RegExp(
  String.raw`\b(?:(?:in|into|on|from|to|of|under)\s(?:(?:my|the|our)\s)?|my\s)${either(...KNOWN_FOLDERS)}\b`,
  'gi',
);

/** "The papers are in my Documents" speaks of no document. */
export const withoutPlaces = (request: string): string => blankOut(request, PLACE);

export const namesFile = (request: string): boolean => request.search(FILE) >= 0;
