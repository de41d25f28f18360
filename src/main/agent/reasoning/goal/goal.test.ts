import { describe, expect, test } from 'vitest';
import { testTool, withTools } from '../../../../../test/support/agent/tools.ts';
import { unverifiableNote, unverified } from './coverage.ts';
import { criteriaFor } from './criteria.ts';
import {
  addArtifact,
  addCriterion,
  addEntity,
  addEvidence,
  advanceArtifact,
  forgetRefs,
  newGoal,
  placeEntity,
  type RunGoal,
} from './goal.ts';
import { renderGoal, renderRefusal, renderReplan } from './render.ts';
import { mcpProof } from './step-proof.ts';
import { blockRemaining, scoreGoal, settle, verifyGoal } from './verdict.ts';

/** A file is proved, the send is not, and one condition is the model's to judge. */
function halfDone(): RunGoal {
  const goal = newGoal('send it');
  addCriterion(goal, { text: 'it is sent', proof: { kind: 'sent' }, origin: 'request' });
  addCriterion(goal, { text: 'the tone is right', phase: 'PREPARE' });
  addCriterion(goal, { text: 'it is here', proof: { kind: 'file' }, phase: 'ACQUIRE' });
  addArtifact(goal, { filename: 'a.pdf', path: 'C:\\a.pdf', bytes: 1_500_000, at: 1 });
  addEvidence(goal, {
    claim: 'a.pdf is there',
    source: 'filesystem',
    at: 1,
    proves: 'file',
    detail: '9 bytes',
  });
  addEvidence(goal, { claim: 'I sent it', source: 'model', at: 2, proves: 'sent' });
  settle(goal);
  return goal;
}

describe('conditions', () => {
  test('are met only by observed evidence of their own kind', () => {
    const goal = halfDone();
    expect(verifyGoal(goal)).toMatchObject({
      status: 'NOT_COMPLETE',
      missing: ['it is sent'],
      unverifiable: ['the tone is right'],
    });
    expect(scoreGoal(goal)).toMatchObject({ met: 1, total: 3, evidence: 1 });
    const { id } = addEvidence(goal, { claim: 'it went', source: 'dom', at: 3, proves: 'sent' });
    expect(settle(goal)).toMatchObject([{ text: 'it is sent', metBy: [id] }]);
    expect(settle(goal)).toEqual([]);
    expect(verifyGoal(goal).status).toBe('COMPLETE');
  });

  test.each([
    ['text', undefined, false],
    ['text', 'Report.pdf', true],
    ['text', 'other.pdf', false],
    ['value', undefined, true],
    ['value', 'other.pdf', false],
  ] as const)('of kind %s with the needle %s are met: %s', (kind, needle, met) => {
    const goal = newGoal('');
    addCriterion(goal, { text: 'x', proof: { kind, needle } });
    addEvidence(goal, { claim: '', source: 'dom', at: 1, proves: kind, needle: 'REPORT.pdf' });
    expect(settle(goal).length === 1).toBe(met);
  });

  test.each([
    ['the video of sales.csv is saved', 'sales.png', false],
    ['the video of sales.csv is saved', 'Sales.mp4', true],
    ['the video with music is saved as a file', 'song.mp3', false],
    ['the certificates are saved as a PDF', 'draft.html', false],
    ['the pictures are saved as a PDF', 'waves.png', false],
    ['the pictures are saved as a PDF', 'waves.pdf', true],
    ['totals.txt exists', 'other.txt', false],
    ['Documents/totals.txt exists', 'totals (1).txt', true],
    ['the report was actually downloaded', 'x.pdf', true],
  ])('"%s" is met by %s: %s', (text, name, met) => {
    const goal = newGoal('');
    addCriterion(goal, { text, proof: { kind: 'file' } });
    addEvidence(goal, { claim: '', source: 'filesystem', at: 1, proves: 'file', needle: name });
    expect(settle(goal).length === 1).toBe(met);
  });

  test.each([
    [['Documents/totals.txt is saved', 'Documents/advice.txt is saved'], 2],
    [['totals.txt and advice.txt are saved'], 1],
    [['"Documents/totals.txt", "Documents/advice.txt" and plan.md exist'], 1],
    [['تم حفظ totals.txt وadvice.txt'], 1],
    [['the totals are saved as a file', 'totals.txt is saved', 'advice.txt exists'], 3],
  ])('%j need each file that they name', (texts, count) => {
    const goal = newGoal('');
    for (const text of texts) addCriterion(goal, { text, proof: { kind: 'file' } });
    const add = (needle: string) =>
      addEvidence(goal, { claim: '', source: 'filesystem', at: 1, proves: 'file', needle });
    add('totals.txt');
    settle(goal);
    expect([goal.criteria.length, verifyGoal(goal).status]).toEqual([count, 'NOT_COMPLETE']);
    for (const name of ['advice.txt', 'plan.md']) add(name);
    settle(goal);
    expect(verifyGoal(goal).status).toBe('COMPLETE');
  });

  test.each([
    [['a PDF is saved', 'a spreadsheet is saved']],
    [['the bills are saved', 'the PDF is saved', 'the spreadsheet is saved']],
    [['bills.pdf is saved', 'a spreadsheet of the bills exists']],
    [['a PDF and a spreadsheet of my bills are saved']],
  ])('%j need a file of each kind that they name', (texts) => {
    const goal = newGoal('');
    for (const text of texts) addCriterion(goal, { text, proof: { kind: 'file' } });
    const verdicts = ['bills.pdf', 'bills.xlsx'].map((needle) => {
      addEvidence(goal, { claim: '', source: 'filesystem', at: 1, proves: 'file', needle });
      settle(goal);
      return verifyGoal(goal).status;
    });
    expect(verdicts).toEqual(['NOT_COMPLETE', 'COMPLETE']);
  });

  test.each([
    'report.pdf is made from a.csv, bb.csv and c.csv',
    'letter.docx is saved as report.pdf',
    'report.pdf or letter.docx is saved',
    'report.pdf is saved and has the totals of a.csv',
    'the slides and the music are saved as a PDF',
    'the PDF is saved and the pictures are sharp',
  ])('"%s" is met by the one file', (text) => {
    const goal = newGoal('');
    addCriterion(goal, { text, proof: { kind: 'file' } });
    addEvidence(goal, { claim: '', source: 'filesystem', at: 1, proves: 'file', needle: 'report.pdf' });
    expect(settle(goal)).toHaveLength(1);
  });

  test('without a proof hold a run back only when the user asked for them and nothing was seen', () => {
    const goal = newGoal('');
    addCriterion(goal, { text: 'tidy' });
    expect(verifyGoal(goal).status).toBe('COMPLETE');
    addCriterion(goal, { text: 'polite', origin: 'request' });
    expect(verifyGoal(goal)).toMatchObject({ status: 'NOT_COMPLETE', missing: ['polite'] });
    addEvidence(goal, { claim: 'something', source: 'tool', at: 1 });
    expect(verifyGoal(goal).status).toBe('COMPLETE');
  });

  test('are not added twice, nor beyond eight', () => {
    const goal = newGoal('');
    const first = addCriterion(goal, criteriaFor('send it to Sam')[0]!);
    expect(addCriterion(goal, { text: 'the message was sent', proof: { kind: 'sent' } })).toBe(first);
    expect(addCriterion(goal, { text: first!.text.toUpperCase().replace(',', '!') })).toBe(first);
    for (let count = 0; count < 9; count++) addCriterion(goal, { text: `condition ${count}` });
    expect(goal.criteria).toHaveLength(8);
  });

  test('and entities in any script are told apart by their letters', () => {
    const goal = newGoal('');
    for (const text of ['الملف محفوظ', 'الرسالة وصلت', 'الملف، محفوظ.', '文件已保存', '🎵', '📎']) {
      addCriterion(goal, { text });
      addEntity(goal, { type: 'thing', identity: text });
    }
    expect([goal.criteria.length, goal.entities.length]).toEqual([5, 5]);
  });
});

test('a file is known by its path, and climbs one rung at a time', () => {
  const goal = newGoal('');
  const { id } = addArtifact(goal, { filename: 'a', path: 'C:\\a', bytes: 1, at: 1 });
  expect(addArtifact(goal, { filename: 'A', path: 'c:\\A', bytes: 2, at: 2 })).toMatchObject({
    id,
    bytes: 2,
  });
  const moves = [
    'ATTACHED',
    'VERIFIED',
    'VERIFIED',
    'EXISTS',
    'ATTACHED',
    'FAILED',
    'SENT',
    'FAILED',
  ] as const;
  expect(moves.map((status) => advanceArtifact(goal, id, status))).toEqual([
    false,
    true,
    false,
    false,
    true,
    true,
    false,
    true,
  ]);
});

describe('texts', () => {
  test('what the program still sees to is not called proven', () => {
    const goal = newGoal('x');
    addCriterion(goal, { text: 'the video is saved as a file', proof: { kind: 'file' } });
    addEvidence(goal, {
      claim: 'it is being saved',
      source: 'tool',
      at: 1,
      proves: 'file',
      isUnderWay: true,
    });
    settle(goal);
    expect(renderGoal(goal)).toBe(
      'UNDER WAY, without you:\n  [x] the video is saved as a file — it is being saved',
    );
  });

  test('the goal block', () => {
    expect(renderGoal(newGoal('x'))).toBe('');
    const goal = halfDone();
    placeEntity(goal, addEntity(goal, { type: 'file', identity: 'old' })!.id, { ref: 1, line: '' });
    forgetRefs(goal);
    placeEntity(goal, addEntity(goal, { type: 'person', identity: 'Sam' })!.id, { ref: 0, line: '' });
    expect(renderGoal(goal).split('\n')).toEqual([
      'PROVEN:',
      '  [x] it is here — a.pdf is there',
      'NOT PROVEN YET:',
      '  [ ] it is sent',
      'YOURS TO JUDGE, by what you have seen:',
      '  [?] the tone is right',
      'FILES THIS RUN HAS:',
      '  C:\\a.pdf — 1.5 MB, exists',
      '  Use those paths exactly. Do not retype a filename from memory or pick one by eye.',
      'THINGS THIS TASK IS ABOUT, RIGHT NOW:',
      '  Sam → [0]',
      '  old → not on this screen; look for it rather than guessing a number',
      'STILL TO DO: it is sent',
    ]);
  });

  test('a replan keeps what is proved and says where to start', () => {
    expect(renderReplan(halfDone(), 'failure', 'The last problem was: x').split('\n\n')).toEqual([
      'REPLAN. That step failed, so the world is not where the plan assumed it would be.\nThe last problem was: x',
      'ALREADY PROVED — do not do any of this again:\n  [x] it is here — a.pdf is there',
      'FILES THIS RUN ALREADY HAS — use these paths, do not fetch them again:\n  C:\\a.pdf',
      'YOURS TO JUDGE, by what you have seen:\n  [?] the tone is right',
      'STILL TO DO: it is sent',
      'Work out what is different, then act. Do not repeat the step that just failed unchanged. If it cannot be done, say done and tell the user so.',
    ]);
  });

  test('an unproved "done" is sent back twice, then given up and recorded as such', () => {
    const goal = halfDone();
    const sendBack = () => {
      goal.doneRefusals++;
      return renderRefusal(goal, verifyGoal(goal));
    };
    expect(sendBack()).toMatch(
      /^NOT DONE\..*\n {2}\[ \] it is sent\n\n.*\n\n.*speak to it: the tone is right\.$/,
    );
    expect(sendBack()).toContain('\n\nThis is the last time');
    blockRemaining(goal, 'never seen');
    expect(verifyGoal(goal)).toMatchObject({ status: 'BLOCKED', missing: ['it is sent'] });
  });
});

test('the model is told which tools leave no proof', () => {
  withTools(
    testTool('a.write', { verifier: { kind: 'verified', verifier: 'read back' } }),
    testTool('a.press', { verifier: unverified('keys leave no trace') }),
  );
  expect(unverifiableNote('a.write')).toBeNull();
  expect(unverifiableNote('a.press')).toContain('a.press did what it was asked — keys leave no trace. If');
  expect(unverifiableNote('mcp.x.y')).toContain('this tool is not built in');
});

test('a finished MCP call proves what its name says', () => {
  const proofs = ['mcp.slack.send_message', 'mcp.notes.create_page', 'mcp.db.query'].map((tool) =>
    mcpProof(tool, true, '\nok\nmore'),
  );
  expect(proofs).toMatchObject([{ proves: 'sent', detail: 'ok' }, { proves: 'doc' }, { proves: null }]);
  expect([mcpProof('mcp.slack.send_message', false, ''), mcpProof('mail.send', true, '')]).toEqual([
    null,
    null,
  ]);
});
