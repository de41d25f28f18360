// Adds to the index's page what was said around the moments that it found. It finds single lines, and "Forty a month" has
// no word of "What does the garage cost?".
import type { Wrap } from '../../../../shared/meetings/wrap.ts';
import type { MeetSegment } from '../../../../shared/meetings/segments.ts';
import { pacer } from '../../../core/process/pacer.ts';
import { asksOfPlans } from '../../index/question/plans.ts';
import { namedPeople } from '../../index/question/named-people.ts';
import { wordsToFind } from '../../index/question/tokenize.ts';
import { namedKinds } from '../../index/retrieval/plan-words.ts';
import type { AskSources } from './ask-sources.ts';
import { choosePassages } from './choose-passages.ts';
import { citeKey, passagesOf } from './meeting-passages.ts';
import { blockOf, type MeetingBlock, writeBlock, writeList } from './meetings-on-page.ts';
import { PageWriter } from './page-writer.ts';
import {
  type AskRetrieval,
  intentsFor,
  isAhead,
  MAX_SCAN,
  meetingsWithin,
  type RetrievalQuestion,
} from './retrieval.ts';

const MEETINGS_BUDGET = 6000;
const LIST_BUDGET = 6000;
const WHOLE_MEETING_BUDGET = 42_000;
/** So many of the moments are shown with what was said around them. */
const MAX_FOUND = 8;

/** All of a meeting that is short enough; of a longer one what fits the question best. */
async function wholeMeeting(wrap: Wrap, asked: RetrievalQuestion): Promise<MeetingBlock> {
  const { question, context } = asked;
  const { meetingId, participants } = wrap;
  const intents = intentsFor(asked);
  const passages = await passagesOf([wrap], wordsToFind(`${question} ${context}`));
  const names = participants.map(({ name }) => name);
  const chosen = choosePassages({
    passages,
    intents,
    people: namedPeople(question, names),
    wholeMeeting: meetingId,
    newestMeetings: [meetingId],
  });
  return blockOf(wrap, { intents, isAskedAbout: true, passages, chosen });
}

async function aroundFound(
  wrap: Wrap,
  found: AskRetrieval['passages'],
  asked: RetrievalQuestion,
): Promise<MeetingBlock> {
  const isFound = ({ start }: MeetSegment) => found.has(citeKey(wrap.meetingId, start));
  const passages = wrap.segments.some(isFound) ? await passagesOf([wrap], new Set()) : [];
  const chosen = new Set(passages.filter(({ segment }) => isFound(segment)));
  return blockOf(wrap, { intents: intentsFor(asked), isAskedAbout: false, passages, chosen });
}

/**
 * "Send the deck" has no word of "What did I promise?" either, so the decisions and tasks of the meetings in question are
 * told to who asks for them. `readWhole` is a meeting that the model asked for.
 */
export async function withMeetings(
  retrieval: AskRetrieval,
  sources: AskSources,
  asked: RetrievalQuestion,
  readWhole = '',
): Promise<AskRetrieval> {
  const { range, passages } = retrieval;
  const intents = intentsFor(asked);
  const found = [...passages.values()].flatMap(({ kind, meetingId }) =>
    kind === 'segment' && meetingId ? [meetingId] : [],
  );
  const inRange = meetingsWithin(range, sources);
  const asksForOutcome = range !== null && (intents.tasks || intents.decisions);
  const ids = new Set([
    ...(readWhole ? [readWhole] : []),
    ...found.slice(0, MAX_FOUND),
    ...(asksForOutcome
      ? inRange
          .map(({ id }) => id)
          .slice(-MAX_SCAN)
          .toReversed()
      : []),
  ]);

  // "Which meetings did I have?" Those to come are in no list of recorded ones.
  const isOfPlans = asksOfPlans(asked.question) || isAhead(asked);
  const wantsList = namedKinds(asked.question).includes('meeting') && !isOfPlans;
  const budget = readWhole ? WHOLE_MEETING_BUDGET : MEETINGS_BUDGET + (wantsList ? LIST_BUDGET : 0);
  const page = new PageWriter(budget, passages);
  if (wantsList) writeList(page, inRange, range);
  const pace = pacer();
  for (const id of ids) {
    await pace();
    const wrap = sources.wrap(id);
    if (!wrap) continue;
    const block = await (id === readWhole ? wholeMeeting(wrap, asked) : aroundFound(wrap, passages, asked));
    if (block.lines.length > 0 && !writeBlock(page, block)) break;
  }
  if (!page.text) return retrieval;
  return { ...retrieval, page: `${retrieval.page}\n\n${page.text}`.trimEnd(), passages: page.passages };
}
