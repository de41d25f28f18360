import { expect, it } from 'vitest';
import { detectTranslation, translationPrompt } from './translation-request.ts';

it.each([
  ['Send him the report tomorrow, translate this to French.', 'ar', 'Send him the report tomorrow', 'French'],
  ['Translate to Spanish: where is the station', 'ar', 'where is the station', 'Spanish'],
  ['Translate to Spanish. Where is the station?', 'ar', 'Where is the station?', 'Spanish'],
  ['Can you translate this into French, please? I will be late.', 'ar', 'I will be late.', 'French'],
  ['I will be late. Can you translate that into French, please?', 'ar', 'I will be late', 'French'],
  ['Okay translate italian food is great', 'ar', 'food is great', 'Italian'],
  ['See you, and then translate it into Farsi', 'ar', 'See you', 'Persian'],
  ['هوصل متأخر نص ساعة، ترجم ده للفرنساوي.', 'ar', 'هوصل متأخر نص ساعة', 'French'],
  ['ترجم الكلام ده للإنجليزي: فين المحطة', 'ar', 'فين المحطة', 'English'],
  ['Call me later translate', 'FR', 'Call me later', 'French'],
  ['Call me later translate', 'hi', 'Call me later', 'Arabic'],
])('finds the request in %j', (text, fallback, body, target) => {
  expect(detectTranslation(text, fallback)).toMatchObject({ body, target, label: `Translated to ${target}` });
});

it.each([
  'translate this into French.',
  'I want to translate this document for my boss',
  'that is translatewise',
  'خلص العقد وترجمها للإنجليزي',
])('finds none in %j', (text) => expect(detectTranslation(text)).toBeNull());

it('tells the model the variety that was asked for, and the tone', () => {
  const request = detectTranslation('I am late. Can you translate this into Egyptian Arabic please?');
  const prompt = request ? translationPrompt(request, 'Be brief.') : '';
  expect(prompt).toContain('\n- Use Egyptian colloquial Arabic (اللهجة المصرية).\n\nHard rules:');
  expect(prompt).toMatch(/only the Arabic text\.\n\nBe brief\.$/);
});
