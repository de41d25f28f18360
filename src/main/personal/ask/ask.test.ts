// Ask in a running program: real records, the real local API, and a provider that says what the test tells it to.
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { useAgent } from '../../../../test/support/agent/use-agent.ts';
import type { ChatCall } from '../../../../test/support/local-api/scripted-provider.ts';
import { lineAt, participant, wrapOf } from '../../../../test/support/meetings/wraps.ts';
import type { AskTurn } from '../../../shared/ask/records.ts';
import { setIncognito } from '../../core/store/incognito.ts';
import { saveWrap } from '../meetings/store/meetings.ts';
import { addNoteReturning } from '../notes/store/notes.ts';
import { registerAsk } from './register.ts';

const api = useAgent();
const page = () => api().host.openPage();
const isAnswerCall = ({ system }: ChatCall) => system.startsWith('You are Dorvane, a voice assistant');
const script = (...replies: Parameters<ReturnType<typeof api>['provider']['chat']['next']>) =>
  api().provider.chat.next(...replies);
const answerCalls = () => api().provider.chat.calls.filter(isAnswerCall);

beforeEach(() => {
  setIncognito(false);
  onTestFinished(registerAsk());
});

function lastTurn(turns: readonly AskTurn[] | undefined): AskTurn {
  const turn = turns?.at(-1);
  if (!turn) throw new Error('The chat is empty.');
  return turn;
}

test('streams an answer from meetings and notes, with the citations that it was shown and no others', async () => {
  const segments = [
    lineAt(0, 4000, 'The launch moves to the ninth of March', { speaker: 'Lina Haddad' }),
    lineAt(65_000, 70_000, "I'll send the velvet samples", { speaker: 'You', personId: 'self' }),
  ];
  saveWrap(wrapOf({ title: 'Launch', participants: [participant('Lina Haddad')], segments }));
  const { note } = addNoteReturning('The venue for the launch is the old harbour');
  const { meet } = page();
  const drafts: string[] = [];
  const phases: string[] = [];
  meet.onAskProgress((id, draft) => drafts.push(`${id} ${draft}`));
  meet.onAskStatus((_id, { phase }) => phases.push(phase));

  // An escape and a citation are split between chunks.
  const chunks = [
    '{"answer": "It is on 9 March [mtg_1@',
    '0:0], in the caf\\u00',
    `e9 by the harbour [note:${note?.id}, note:made-up]."`,
    ', "found": true}',
  ];
  script({ chunks, chunkDelayMs: 80 });
  const { ok, chat } = await meet.askInChat(null, 'When is the launch?', 'r1', false);

  const { text, citations, dropped, work } = lastTurn(chat?.turns);
  expect(ok).toBe(true);
  expect(text).toBe(`It is on 9 March [mtg_1@00:00], in the café by the harbour [note:${note?.id}].`);
  expect(citations.map(({ kind }) => kind)).toEqual(['segment', 'note']);
  expect(dropped).toBe(1);
  expect(work?.steps.map(({ label }) => label)).toContain('Wrote the answer');
  expect(drafts.length).toBeGreaterThan(1);
  expect(drafts.filter((draft) => !draft.startsWith('r1 It is') || /\[[^\]]*$|\\/.test(draft))).toEqual([]);
  expect(phases).toContain('writing');
  expect(answerCalls()[0]?.user).toContain("[mtg_1@01:05] You: I'll send the velvet samples");
});
