// The passes together, in the order in which a dictation meets them.
import * as fc from 'fast-check';
import { expect, test } from 'vitest';
import {
  ALL_PASSES,
  finishDictation,
  PROVOKING_PIECES,
} from '../../../../test/support/dictation/text-passes.ts';
import { collapseSpaces } from '../../../shared/text/strings.ts';
import { applyVoiceKeys } from './format/keys.ts';
import { applyVoiceCommands } from './format/voice-commands.ts';
import { analyseIntent } from './literals/intent.ts';
import { protectLiterals } from './literals/protect.ts';
import { expandSnippets } from './literals/snippets.ts';
import { buildSymspellNow } from './words/spelling/symspell.ts';

buildSymspellNow();

test.each([
  [
    'um, so I think the the plan is fine. send it to sales at example dot com',
    'So I think the plan is fine. Send it to sales@example.com',
  ],
  ['Check the dot env file and open index dot t s x.', 'Check the .env file and open index.tsx.'],
  ['My name is Ana, that is spelled A N N A', 'My name is Ana, that is spelled A N N A'],
  ['Ask for Katrena, K A T R I N A at the desk', 'Ask for Katrina at the desk'],
  ['Call me at ten period', 'Call me at ten.'],
  ['The end new line new line next part', 'The end\n\nNext part'],
  ['Meet at five, scratch that, meet at six. New line. Thanks thumbs up emoji', 'Meet at six.\nThanks 👍'],
  [
    'Their is a bug in the pitorch api, we could of fixed it',
    'There is a bug in the PyTorch API, we could have fixed it',
  ],
  ['The code is 5 5 5 and the gap is 5 mm', 'The code is 555 and the gap is 5 mm'],
  ['My email is soraya underscore ali at example dot com', 'My email is soraya_ali@example.com'],
  ['ايميلي khalid آت gmail دوت com', 'ايميلي khalid@gmail.com'],
  ['اممم انا انا هبعتلك الملف بكره, ماشي', 'انا هبعتلك الملف بكره، ماشي'],
  ['طب هنعمل ايه في الموضوع ده. يعني، انت جاي امتى', 'طب هنعمل ايه في الموضوع ده؟ انت جاي امتى؟'],
  [
    'انا عملت deploy على github, ممكن تبص على index dot html',
    'انا عملت deploy على GitHub، ممكن تبص على index.html؟',
  ],
  [
    'الاجتماع الساعة خمسة. Please bring the the slides, thanks.',
    'الاجتماع الساعة خمسة. Please bring the slides, thanks.',
  ],
])('finishes the dictation %j', (transcript, finished) => {
  expect(finishDictation(transcript)).toBe(finished);
});

const PROSE = `
The weather this week has been mild, so the children walked to school. In May of 2020 we moved to Alexandria, where my
sister went to high school. She still says it was better. Then she changed her mind, as people do.

Attention to detail matters more than speed. The people I work with are careful, and the changes that affect us are
explained in advance. We should of course delete the row that holds the old totals. Plan A is cheaper, but it would put
at risk the trust we have built. The checklist is on your right, next to their waiting room.

The link is broken, and Sara has asked Ahmed, Mostafa, Khaled, Tarek, Youssef, Nadia and Hossam to look at it. I like
it. I like that they signed against their will only once. At 9 a.m. I left for the station, where a NASA engineer spoke
to many people about the might of the sea. Her mood was calm. Did you read version 2.1 yesterday?

Make small changes first, and add a dash of salt at the end. That is a good point so we will keep it. The red dot in the
corner shows that the handle is not loose. They hope to effect change before the winter, and we will weather it
together. If the damn printer fails again, ask for a quote.

Return the form by Friday. Our number one customer has launched a new line of shoes, and the next point is pricing.

Space travel is still expensive.

Call the project manager at noon.

Call it a day when the light goes. The museum, which opened in 1902, holds about 120,000 objects; few visitors see more
than a tenth of them. Isn't that a pity? My grandmother was born in Warsaw, and I speak Polish`;

test.each(PROSE.trim().split('\n\n').map(collapseSpaces))(
  'leaves correct prose as it is: %s',
  (paragraph) => {
    expect(collapseSpaces(finishDictation(paragraph))).toBe(paragraph);
  },
);

test('literals and snippet expansions come back from the masked passes byte for byte', () => {
  const expansionText = 'New line , two plus two  $& $1\n\tscratch that 👩‍💻 question mark';
  const intent = analyseIntent('open new underscore line dot py new line my note and code question mark');
  const expanded = expandSnippets(intent.text, [
    { triggerPhrase: 'my note', expansionText },
    { triggerPhrase: 'code', expansionText: '0' },
  ]);
  const { text, restore } = protectLiterals(expanded.text, [...intent.literals, ...expanded.literals]);
  const formatted = applyVoiceKeys(applyVoiceCommands(text, 'prose', true), true).text;
  expect(restore(formatted)).toBe(`open new_line.py\n${expansionText} and 0?`);
});

const anyText = fc
  .array(fc.oneof(fc.constantFrom(...PROVOKING_PIECES), fc.string({ unit: 'binary', maxLength: 6 })), {
    maxLength: 30,
  })
  .map((pieces) => pieces.join(''));

test('no pass throws, whatever the text', async () => {
  await fc.assert(
    fc.property(anyText, (text) => {
      for (const pass of Object.values(ALL_PASSES)) expect(pass(text)).toBeTypeOf('string');
    }),
    { numRuns: 1500 },
  );
});

test('masking and restoring gives any text back', async () => {
  const piece = fc.string({ unit: fc.constantFrom('L', '0', '1', 'a', ' ', '$&', '👍'), maxLength: 4 });
  await fc.assert(
    fc.property(fc.array(piece), fc.array(piece), (pieces, literals) => {
      const { text, restore } = protectLiterals(pieces.join(''), literals);
      expect(restore(text)).toBe(pieces.join(''));
    }),
  );
});
