import { expect, test } from 'vitest';
import { asksOfPerson, tellsOfPerson } from './tells-of-person.ts';

test.each([
  'make it blue',
  'Summarise the article that I have open in three sentences',
  'When was our boiler last serviced, and who did it? The papers are in the House folder in my Documents',
  'Give every photo in the Lake folder in my Pictures the day on which it was taken as its name',
  'Reserve four places for us at ten on the museum page in my browser, or at two if ten is full. The name is Nora Hassan',
  'Write each of the parents in parents.csv a short mail with the time of their talk with me on Thursday',
  'Stop, I have to leave. I will tell you when to go on',
  'Put the invoice for Lumen Studio of 2026-12-30 into my clients folder, I need it today',
  'I have got three offers by mail, and my landlord has sent me a fourth',
  'Our party is a week later, on Saturday 23 January. My hours are in hours.txt',
  'What do Idris and I each still owe Pavel? I have a note about it somewhere',
  'I still need the lake cabin. The other two can go',
  'Unsubscribe me from the newsletters that I never read',
  'Move my dentist appointment to our free slot on Friday',
  'اعملي ملف على الديسكتوب اسمه طلبات.txt واكتب فيه عيش ولبن',
  'أنا عايزة ملخص الصفحة اللي بيتكلموا فيها عن ملاحظاتي',
  'احجزيلي قص وصبغة في الصفحة المفتوحة عندي',
  'حماتي جاية بكرة، أعمل كام جرام؟',
])('nothing is learned of the person from "%s"', (words) => expect(tellsOfPerson(words)).toBe(false));

test.each([
  'Make a sheet of the hours, I get 25 euros an hour',
  'Write the shop a note. I am a nurse and work at night',
  'Put the rehearsals into my calendar. I sing alto',
  'Write a list for the trip, my mother is allergic to nuts and we have two dogs',
  'Send the photo to my sister Nora',
  'Our shop is closed on Mondays, so leave those out',
  "Build me a little web page that counts the days until Huda's birthday on 14 March",
  'Sign me up: nora@example.com',
  'Ring the plumber on 0171 555 2368',
  'a list of the files, always by date',
  'اكتب للمدرسة، بنتي اسمها هدى',
  'عندي بنتين، اعملي جدول ليهم',
  'احسب المرتب، أنا باخد ٢٥ يورو في الساعة',
])('something may be learned of the person from "%s"', (words) => expect(tellsOfPerson(words)).toBe(true));

test('an answer says something lasting where the question was about the person', () => {
  const questions = [
    'What is your shoe size?',
    'Who is Sam?',
    'مقاسك كام؟',
    'Which of your three videos do you still need?',
    'What time suits you?',
  ];
  expect(questions.map(asksOfPerson)).toEqual([true, true, true, false, false]);
});
