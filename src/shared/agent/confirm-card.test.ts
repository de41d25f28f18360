import { expect, test } from 'vitest';
import { wholeDetail } from './confirm-card.ts';

test('whatever the model says of a message, its recipient and its words stand in the detail, once', () => {
  const message = { app: 'gmail', appName: 'Gmail', to: 'Sara', toDetail: 'eve@example.com' };
  const send = { ...message, text: 'I quit.', field: { step: 0, key: 'body' } };
  const [detail, list] = ['A greeting', '• read the page'];
  expect(wholeDetail({ send, detail, list })).toBe(
    `→ Sara eve@example.com\n\nI quit.\n\n${detail}\n\n${list}`,
  );
  expect(wholeDetail({ send, detail: '→ Sara eve@example.com\nI quit.' })).toBe(
    '→ Sara eve@example.com\nI quit.',
  );
});
