// Reads a request without a model: does it ask for a new video, of what, and how should it be? Requests to edit the
// user's own footage go to the footage editor, or to the desktop editor that they name.
import { timesInDigits } from '../../../../shared/language/arabic-numbers.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import type { NamedFormat } from '../../../../shared/video/formats.ts';
import { withoutPoints } from '../../video/timing/points.ts';
import { requestedSeconds } from '../../video/timing/requested-length.ts';
import { formatIn, topicOf, topicStart } from './details.ts';
import { type Editor, EDITOR_SKILLS, editorIn } from './editors.ts';
import { isPlainlyNewVideo } from './plain-request.ts';
import {
  DEICTIC,
  EDIT_FOOTAGE,
  FILE_WORD,
  MAKE_VERB,
  MEDIA_WORD,
  NOT_MAKING,
  STRONG_MAKE,
  THEIR_FOOTAGE,
  VIDEO_NOUN,
} from './words.ts';

const LONGEST_REQUEST = 600;
const LONGEST_WHOLE_REQUEST = 200;
/** A wish can do without a verb: "A 2 minute explainer video on tides". */
const BEGINS_WITH_IT = /^(?:an?|one|another)\s/i;

export interface VideoRequest {
  /** Where the material comes from. */
  from: 'media' | 'file' | 'last' | 'topic';
  topic: string;
  format?: NamedFormat;
  seconds?: number;
}

export type FootageRoute = { target: 'app'; app: Editor; skill: string } | { target: 'in-app' };

/** "A video about coffee, make it 30 seconds" points at nothing: what follows the topic is about the video itself. */
function pointsBack(text: string): boolean {
  const noun = VIDEO_NOUN.exec(text);
  const from = noun ? noun.index + noun[0].length : 0;
  return DEICTIC.test(text.slice(0, from + topicStart(text.slice(from))));
}

function sourceOf(text: string): Pick<VideoRequest, 'from' | 'topic'> {
  const topic = topicOf(text);
  if (MEDIA_WORD.test(text)) return { from: 'media', topic };
  if (FILE_WORD.test(text)) return { from: 'file', topic };
  if (pointsBack(text)) return { from: 'last', topic: '' };
  return { from: topic ? 'topic' : 'last', topic };
}

const namedEditor = (text: string) => editorIn(text, topicStart(text));

/** Null when the words cannot ask for a video. It is generous: a model has mostly read them before. */
export function videoRequest(given: string): VideoRequest | null {
  const text = timesInDigits(collapseSpaces(given));
  if (!text || text.length > LONGEST_REQUEST || !VIDEO_NOUN.test(text)) return null;
  if (![MAKE_VERB, DEICTIC, BEGINS_WITH_IT].some((words) => words.test(text))) return null;
  if (NOT_MAKING.test(text) && !STRONG_MAKE.test(text)) return null;
  const source = sourceOf(text);
  // A video about the town square need not be one, nor one about 5 minute crafts last as long.
  const shape = withoutPoints(text).replace(source.topic, ' ');
  const format = formatIn(shape);
  const seconds = requestedSeconds(shape);
  return {
    ...source,
    ...(format && { format }),
    ...(seconds && { seconds }),
  };
}

/** Null unless the whole text plainly asks for a new video, and for nothing else. No model looks at it then. */
export function wholeRequest(given: string): VideoRequest | null {
  const text = given.trim();
  if (text.length > LONGEST_WHOLE_REQUEST || !isPlainlyNewVideo(text)) return null;
  const request = videoRequest(text);
  if (!request || request.from === 'file' || request.from === 'media') return null;
  // "Make it a vertical video" may well be said of the last video.
  if (request.from === 'last' && request.format) return null;
  return routeVideo(text, request) === 'footage' ? null : request;
}

export function routeVideo(text: string, request = videoRequest(text)): 'footage' | 'generate' {
  if (namedEditor(text)) return 'footage';
  const isTheirs = request?.from === 'media' || THEIR_FOOTAGE.test(text);
  return isTheirs && EDIT_FOOTAGE.test(text) ? 'footage' : 'generate';
}

export function footageRoute(text: string): FootageRoute {
  const app = namedEditor(text);
  return app ? { target: 'app', app, skill: EDITOR_SKILLS[app] } : { target: 'in-app' };
}
