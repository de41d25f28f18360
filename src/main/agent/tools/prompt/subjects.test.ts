import { expect, test } from 'vitest';
import { ruleBlocksFor, rareToolsFor, toolsNeededFor } from './subjects.ts';

const blocksFor = (request: string, tags: string[] = []) =>
  ruleBlocksFor(request, tags)
    .map((block) => /agent-block-(\w+)@1/.exec(block)?.[1])
    .join(' ');

test.each([
  ['Delete the old files', 'permission', ''],
  ["What takes the most room in my Videos folder? Don't delete anything", '', ''],
  ['Send it every Monday', 'later', 'task.schedule'],
  ['do it tomorrow morning at 9am', 'later', 'task.schedule'],
  ['Ask Claude about it', 'assistants', ''],
  ['Ask Claude Code to fix the bug', '', 'code'],
  ['Look for mistakes in my code', '', 'code'],
  ['Leave out the alarm code', '', ''],
  ['Tidy up the second paragraph of my letter', 'editing', ''],
  ['Rearrange the tables in my thesis', 'editing', ''],
  ['Rewrite this more politely', 'editing', ''],
  ['Edit the contract', 'editing', ''],
  ['Edit my holiday video', '', ''],
  ['Tidy my Downloads folder', '', ''],
  ['Book a table for four', '', ''],
  ['رتب التقرير بكرة الساعة ٩', 'editing later', 'task.schedule'],
  ['Help me promote my little bakery', 'replicate', ''],
  ['عايز حملة لمطعمي', 'replicate', ''],
  ['How much did my company spend on ads', '', ''],
  ['Put some calm music under talk.mp4', '', 'sound'],
  ['Play some calm music', '', ''],
  ['شيل السكتات من الفيديو', '', ''],
  ['Find my three largest videos, ask me which of them I need, and move the others', '', ''],
  ['Copy the first minute of talk.mp4 into a file of its own', '', ''],
  ['Delete the mistake in the video', '', ''],
  ['Delete the old videos', 'permission', ''],
  ['احذف الخطأ من الفيديو', '', ''],
  ['What did you do this morning?', '', 'dorvane'],
  ['Fill in lease.pdf', '', 'pdf'],
  ['Write the invoice for May and save it as a PDF', '', ''],
  ['How long before can I cancel a parking space, by handbook.pdf?', '', ''],
  ['Shorten letter.txt to three sentences', 'editing', ''],
  ['What is the film on my memory stick called?', '', ''],
  ["What's on the memory stick I just put in? I can't remember what the film is called", '', ''],
  ['What do you have in your memory?', '', 'memory'],
  ['دور على أرخص تذكرة لدبي', '', ''],
])('%s', (request, blocks, families) => {
  expect(blocksFor(request)).toBe(blocks);
  expect(rareToolsFor(request, []).join(' ')).toBe(families);
});

test('tags choose too', () => {
  expect(blocksFor('open it', ['assistants'])).toBe('assistants');
  expect(rareToolsFor('open the site', ['coding'])).toEqual(['code']);
});

test.each([
  ['Put some calm music under talk.mp4', 'footage.edit'],
  ['Edit my holiday video', 'footage.edit'],
  ['شيل السكتات من الفيديو', 'footage.edit'],
  ['Copy the first minute of talk.mp4 into a file of its own', 'footage.edit'],
  ['Find my three largest videos, ask me which of them I need, and move the others', ''],
  ['An invitation for our WhatsApp status', 'video.make'],
  ['Make a short video about our gym', 'video.make'],
  ['اعملي فيديو قصير عن العيادة', 'video.make'],
  ['Turn the soup recipe in my Documents into a video', 'video.make'],
  ['Make our wedding video louder', 'footage.edit'],
  ['قصر فيديو الرحلة لدقيقة', 'footage.edit'],
  ['سوي لنا فيديو تهنئة العيد', 'video.make'],
  ['أبغى دعوة فيديو لحفل تخرج بنتي', 'video.make'],
  ['Tidy my Downloads folder', ''],
  [
    "Make an ad for the flat we're letting from hall.jpg and roof.jpg. I'd like a voice and a bit of music",
    'video.make',
  ],
  ['I need a little lesson about telling the time, and somebody should read it out', 'video.make'],
  ['اعمللي إعلان مربع للكوب الجديد وحط معه موسيقى هادية', 'video.make'],
  ['Make a 15 second invitation to our garden open day', 'video.make'],
  ['Make a playlist with calm music', ''],
  ['Put some music on, I need to concentrate', ''],
  ['عايز موسيقى هادية مع القهوة', ''],
  ['Create a table with my music lessons', ''],
  ['I need a taxi at five, and tell Sam that somebody should wait', ''],
])('%s: needs %s', (request, tool) => {
  expect(toolsNeededFor(request, [])[0] ?? '').toBe(tool);
});

test.each([
  ['Make a budget for the wedding in Excel', 'sheet.create'],
  ['Turn expenses.csv into an Excel file', 'sheet.create'],
  ['Save the list as people.xlsx', 'sheet.create'],
  ['اعملي جدول إكسل بالمصاريف', 'sheet.create'],
  ['Add a column with the VAT to expenses.xlsx', 'sheet.edit'],
  ['Add a total row to the workbook sales.xlsx', 'sheet.edit'],
  ['Make a chart in my Excel file', 'sheet.edit'],
  ['ضيف عمود للضريبة في ملف الإكسل بتاع المصاريف', 'sheet.edit'],
])('%s: a workbook by %s', (request, tool) => {
  expect(toolsNeededFor(request, ['excel'])).toEqual([tool]);
});

test('recordings are joined by the tool that makes videos', () => {
  expect(toolsNeededFor('Join kitchen.mp4 and terrace.mp4', [])).toContain('video.make');
});
