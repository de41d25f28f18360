// Whole runs of the agent in a real browser, with a scripted model.
import { randomBytes } from 'node:crypto';
import { writeFileSync } from 'node:fs';
import path from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { done, step, steps, toldToModel } from '../../../../test/support/agent/replies.ts';
import { answerNextCard, runTyped, useAgent } from '../../../../test/support/agent/use-agent.ts';
import { pageScript } from '../../../../test/support/browser/page-script.ts';
import { FILLER, serveSite } from '../../../../test/support/browser/site.ts';
import { useUserBrowser } from '../../../../test/support/browser/use-user-browser.ts';

const api = useAgent();
const browsers = useUserBrowser();

test("a run reads a site, fills its React form, attaches a file and submits, all behind the person's tab", async () => {
  const site = await serveSite({
    '/': `<title>Apply</title><h1>Applications close on 9 May</h1>${FILLER}<script src="/form.js"></script>`,
    '/form.js': await pageScript('react-form'),
    '/mine': '<title>My own page</title>',
    '/apply': 'ok',
  });
  onTestFinished(site.close);
  const browser = await browsers.paired();
  await browser.open(site.url('/mine'));
  const photo = { path: path.join(api().host.app.paths.pictures, 'صورة.png'), bytes: randomBytes(300_000) };
  writeFileSync(photo.path, photo.bytes);
  const about = 'أكتب بالعربية\nand "English"';
  const values = {
    'Full name': 'Rowan Adel',
    'About you': about,
    Country: 'egypt',
    City: 'Aswan',
    Plan: 'Yearly',
    'I agree': 'yes',
  };

  api().provider.chat.next(
    steps(['tabs.open', { url: site.url() }], ['page.read'], ['page.form']),
    steps(['page.form', { values }], ['page.attach', { paths: [photo.path] }], ['page.attachments']),
    step('page.click', { text: 'Apply' }),
    steps(['page.waitFor', { text: 'Application received' }], ['tabs.list']),
  );
  api().provider.chat.always(done('Applied.'));
  const run = await runTyped('apply on the shop site with my photo', { approval: 'all' });

  expect(run.steps.filter(({ ok }) => !ok)).toEqual([]);
  const told = toldToModel(api().provider);
  expect(told).toMatch(/Open in the user's browser \(1 tab\).*:\n- \d+ "My own page" http\S+ \(in front\)/);
  expect(told).toContain('Applications close on 9 May');
  expect(told).toMatch(/- #\d+ Plan {2}\(radio\) {2}one of: Monthly \| Yearly/);
  expect(told).toContain('attached: "صورة.png", 300 kB — staged in a file field');
  expect(told).toContain('"title":"My own page","active":true');

  expect(site.posted).toHaveLength(1);
  const { photo: received, ...fields } = Object.fromEntries(site.posted[0]!);
  expect(fields).toEqual({
    name: 'Rowan Adel',
    about: about.replace('\n', '\r\n'),
    country: 'Egypt',
    city: 'Aswan',
    plan: 'Yearly',
    agrees: 'true',
  });
  expect(received).toMatchObject({ name: 'صورة.png', type: 'image/png' });
  expect(photo.bytes.equals(await new Response(received).bytes())).toBe(true);
});

test('the answer that a page gives to a press is told, without its controls once more', async () => {
  const site = await serveSite({
    '/': `<title>Ask us</title>${FILLER}<p id="answer"></p>
      <button onclick="answer.textContent = 'We have got your question.'">Ask</button>`,
  });
  onTestFinished(site.close);
  await (await browsers.paired()).open(site.url());
  api().provider.chat.next(
    steps(['page.state']),
    steps(['page.click', { text: 'Ask' }]),
    done('They have your question.'),
  );
  await runTyped('Press Ask on this page', { approval: 'all' });
  expect(toldToModel(api().provider)).toContain(
    'the same controls as before, with the same refs\nnew to read: "We have got your question."',
  );
});

test('a form is proved to be sent by its submission, whatever its button says, and a short answer is read', async () => {
  const site = await serveSite({
    '/': `<title>Visit</title><form method="post" action="/booked" enctype="multipart/form-data">
      <label>Name <input name="name" required></label> <label>Note <input name="note"></label>
      <button>Apply</button></form>`,
    '/booked': 'Your visit is booked.',
  });
  onTestFinished(site.close);
  const browser = await browsers.paired();
  await browser.open(site.url());

  api().provider.chat.next(
    steps(['page.form', { values: { Note: 'By the window' } }], ['page.click', { text: 'Apply' }]),
    done('Sent.'),
    steps(['page.form', { values: { Name: 'Rowan' } }], ['page.click', { text: 'Apply' }], ['page.read']),
    done('Your visit is booked.', { seen: 'Your visit is booked.' }),
  );
  const run = await runTyped('Fill in the form and submit it', { approval: 'all' });
  const told = toldToModel(api().provider);
  expect(told.match(/NOT DONE\./g)).toHaveLength(1);
  expect(told).toContain('\n\nYour visit is booked.');
  expect(told).not.toContain('new to read: "Your visit is booked."');
  expect(run).toMatchObject({ outcome: 'done', result: 'Your visit is booked.' });
  expect(site.posted.map((form) => form.get('name'))).toEqual(['Rowan']);
});

test("an order is proved by the page's own words, where it gets no number", async () => {
  const site = await serveSite({
    '/': '<title>Shirts</title><form action="/thanks"><button>Pay on delivery</button></form>',
    '/thanks': 'Thank you! Your shirts are on their way.',
  });
  onTestFinished(site.close);
  await (await browsers.paired()).open(site.url());
  api().provider.chat.next(
    step('page.state'),
    step('page.click', { text: 'Pay on delivery' }),
    done('They are ordered.', { seen: 'Your shirts are on their way' }),
  );
  const running = runTyped('Order the shirts on this page');
  await answerNextCard(true);
  expect(await running).toMatchObject({ outcome: 'done', result: 'They are ordered.' });
  const told = toldToModel(api().provider);
  expect(told).toContain('(nothing clickable found)');
  expect(told).not.toContain('name the proof');
});
