import { expect, test } from 'vitest';
import { tellsOfPerson } from './tells-of-person.ts';

test.each([
  'make it blue',
  'Summarise the article that I have open in three sentences',
  'When was our boiler last serviced, and who did it? The papers are in the House folder in my Documents',
  'Give every photo in the Lake folder in my Pictures the day on which it was taken as its name',
  'Reserve four places for us at ten on the museum page in my browser, or at two if ten is full. The name is Nora Hassan',
  'Write each of the parents in parents.csv a short mail with the time of their talk with me on Thursday',
  'Stop, I have to leave. I will tell you when to go on',
  'Put the invoice for Lumen Studio of 2026-12-30 into my clients folder, I need it today',
  'Move my dentist appointment to our free slot on Friday',
  'اعملي ملف على الديسكتوب اسمه طلبات.txt واكتب فيه عيش ولبن',
  'أنا عايزة ملخص الصفحة اللي بيتكلموا فيها عن ملاحظاتي',
  'حماتي جاية بكرة، أعمل كام جرام؟',
])('nothing is learned of the person from "%s"', (words) => expect(tellsOfPerson(words)).toBe(false));

test.each([
  'Make a sheet of the hours, I get 25 euros an hour',
  'Write the shop a note. I am a nurse and work at night',
  'Send the photo to my sister Nora',
  'Our shop is closed on Mondays, so leave those out',
  "Build me a little web page that counts the days until Huda's birthday on 14 March",
  'Sign me up: nora@example.com',
  'Ring the plumber on 0171 555 2368',
  'a list of the files, always by date',
  'اكتب للمدرسة، بنتي اسمها هدى',
  'احسب المرتب، أنا باخد ٢٥ يورو في الساعة',
])('something may be learned of the person from "%s"', (words) => expect(tellsOfPerson(words)).toBe(true));
