import { expect, test } from 'vitest';
import { meetCommand } from './meet-command.ts';

test.each([
  ['OK, stop taking notes please.', 'stop'],
  ['Wrap this up', 'stop'],
  ['take notes for this call', 'start'],
  ['دوّن ملاحظات الاجتماع', 'start'],
  ['سجل ملاحظات الاجتماع', null],
  ['وقفي كتابة الملاحظات', 'stop'],
  ['دوّن ملاحظات الاجتماع وابعتها لسارة', null],
  ['carry on taking notes', 'resume'],
  ['please pause the recording now', 'pause'],
  ['hey okay stop notes', null],
  ['take notes for this call and send them to Ana', null],
])('"%s" is %s', (text, command) => expect(meetCommand(text)).toBe(command));
