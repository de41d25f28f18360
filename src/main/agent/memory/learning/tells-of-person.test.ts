import { expect, test } from 'vitest';
import { tellsOfPerson } from './tells-of-person.ts';

test.each([
  'make it blue',
  'Which of the bills in bills.txt in my Documents is the highest after the rent?',
  'According to handbook.pdf in my Documents, how much notice must I give to cancel a parking space?',
  'First total Documents/expenses.csv per category, then name the category I spend most on',
  'The pictures in my Rome folder have silly names. Sort them by the day, from Monday to Friday',
  'Unpack the zip file the school sent me and tell me which day the trip is',
  'اعملي ملف على الديسكتوب اسمه طلبات.txt واكتب فيه عيش ولبن',
  'صحيني بكرة الساعة ستة ونص الصبح',
])('nothing is learned of the person from "%s"', (words) => expect(tellsOfPerson(words)).toBe(false));

test.each([
  'Add a page with our opening hours to my bakery website',
  'Make a sheet of the hours, I get 25 euros an hour',
  'Put the invoice for Lumen Studio into the folder of clients',
  'Call Nora about the shelf',
  'Sign me up: nora@example.com',
  'a list of the files, always by date',
  'حماتي جاية بكرة، أعمل كام جرام؟',
  'رد على المدرسة قولهم إني موافقة',
])('something may be learned of the person from "%s"', (words) => expect(tellsOfPerson(words)).toBe(true));
