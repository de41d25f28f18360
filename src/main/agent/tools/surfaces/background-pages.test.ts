import { expect, test } from 'vitest';
import { nameOfUid, parsePages } from './background-pages.ts';

test("the background browser's texts are read", () => {
  expect(
    parsePages('## Pages\r\n2: Inbox (3) (https://a.example/x_(y)) [selected]\r\n4: about:blank'),
  ).toEqual([
    { serverId: 2, title: 'Inbox (3)', url: 'https://a.example/x_(y)', selected: true },
    { serverId: 4, title: '', url: 'about:blank', selected: false },
  ]);
  expect(nameOfUid('uid=1_10 link "Home"\n  uid=1_1 button "Send" focusable', '1_1')).toBe('Send');
});
