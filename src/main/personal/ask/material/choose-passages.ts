// Which passages of the meetings a question is shown.
import { sum } from '../../../../shared/basics/numbers.ts';
import { normalizeForMatch } from '../../../../shared/language/arabic.ts';
import { nameKey } from '../../../../shared/language/names.ts';
import { wholeWords } from '../../../../shared/text/phrases.ts';
import { rankCounted } from '../../index/question/bm25.ts';
import type { QuestionIntents } from '../../index/question/intents.ts';
import type { MeetingPassage } from './meeting-passages.ts';

const MAX_HITS = 28;
const WHOLE_MEETING_CHARS = 30_000;
/** What a passage's key and speaker take on the page. */
const CHARS_PER_PASSAGE = 40;
const NAMED_WEIGHT = 1.8;
const OWN_WEIGHT = 1.5;
const SPREAD = { meetings: 6, passages: 8 };

const COMMITS = wholeWords(
  "i'?ll|i will|i'?m going to|i am going to|let me|i need to|i have to|i'?m on it|leave it with me",
);
const COMMITS_AR = /(?:^| )و?(?:حاضر|عليا|هبعت|هعمل|هشوف|هكلم|هجهز|هخلص|سارسل|ساقوم)(?= |$)/;

export interface PassageChoice {
  passages: readonly MeetingPassage[];
  intents: QuestionIntents;
  /** The people that the question names. */
  people: readonly string[];
  /** Shown whole when it is short enough: the one that is asked about. */
  wholeMeeting: string | undefined;
  /** Newest first. */
  newestMeetings: readonly string[];
}

function isWholeShown(passages: readonly MeetingPassage[]): boolean {
  const chars = sum(passages.map(({ segment }) => segment.text.length + CHARS_PER_PASSAGE));
  return passages.length > 0 && chars <= WHOLE_MEETING_CHARS;
}

function commits({ isOwn, segment }: MeetingPassage): boolean {
  return isOwn && (COMMITS.test(segment.text) || COMMITS_AR.test(normalizeForMatch(segment.text)));
}

/** Evenly over each of the newest meetings. */
function spread({ passages, newestMeetings }: PassageChoice): MeetingPassage[] {
  return newestMeetings.slice(0, SPREAD.meetings).flatMap((meetingId) => {
    const own = passages.filter(({ wrap }) => wrap.meetingId === meetingId);
    const step = Math.max(1, Math.floor(own.length / SPREAD.passages));
    return own.filter((_, at) => at % step === 0).slice(0, SPREAD.passages);
  });
}

export function choosePassages(choice: PassageChoice): Set<MeetingPassage> {
  const { passages, intents, people, wholeMeeting } = choice;
  const folded = new Set(people.map(nameKey));
  const isNamed = ({ segment }: MeetingPassage) => folded.size > 0 && folded.has(nameKey(segment.speaker));
  const asksView = intents.evolve && people.length > 0;

  const whole = passages.filter(({ wrap }) => wrap.meetingId === wholeMeeting);
  const chosen = new Set(isWholeShown(whole) ? whole : []);
  const room = chosen.size + MAX_HITS;

  const ranked = rankCounted(passages.map(({ words }) => words))
    .flatMap(({ index, score }) => {
      const passage = passages[index];
      if (!passage) return [];
      const byPerson = isNamed(passage) ? NAMED_WEIGHT : 1;
      const byUser = passage.isOwn && intents.mine ? OWN_WEIGHT : 1;
      return [{ passage, score: score * byPerson * byUser }];
    })
    .sort((one, other) => other.score - one.score);
  for (const { passage } of ranked) {
    if (chosen.size >= room) break;
    if (!asksView || isNamed(passage)) chosen.add(passage);
  }

  if (intents.mine && intents.tasks) for (const passage of passages.filter(commits)) chosen.add(passage);
  if (asksView && chosen.size < MAX_HITS) {
    for (const passage of passages.filter(isNamed)) {
      if (chosen.size >= 2 * MAX_HITS) break;
      chosen.add(passage);
    }
  }
  return chosen.size > 0 ? chosen : new Set(spread(choice));
}
