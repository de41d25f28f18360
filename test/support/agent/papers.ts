// What a user puts into a client's folder: a paper of each kind, and questions that they answer.
import { copyFileSync, mkdirSync, writeFileSync } from 'node:fs';
import type { RequestListener } from 'node:http';
import { basename, join } from 'node:path';
import { createWorkbook } from '../../../src/main/abilities/documents/workbook/new/create.ts';
import { textPdf } from './pdf.ts';

const REPORT = join(import.meta.dirname, '../../../src/main/abilities/documents/fixtures/report.docx');

/** `words` stand in the part that the best answer cites. */
export const QUESTIONS = [
  { question: 'a line of text on the page', title: 'terms', words: 'line of text on it' },
  { question: 'the fox and the hound contract', title: 'report', words: 'hound signed a contract' },
  { question: 'cost of the forklift', title: 'plan', words: 'Forklift' },
  { question: 'harbour rent', title: 'sites', words: 'Harbour' },
  { question: 'إلغاء الاشتراك', title: 'ملاحظات', words: 'إلغاء الاشتراك' },
  { question: 'support desk working hours', title: 'Support', words: 'four working hours' },
];
export const UNANSWERED = 'penalty for late delivery of zeppelins';

/** Gives their paths. */
export async function writePapers(folder: string): Promise<string[]> {
  const staff = [
    ['Name', 'Role'],
    ['Nadia', 'Auditor'],
  ];
  const budget = [
    ['Item', 'Cost'],
    ['Forklift', 12400],
  ];
  const workbook = await createWorkbook([
    { name: 'Staff', rows: staff },
    { name: 'Budget', rows: budget },
  ]);
  const papers = {
    'terms.pdf': await textPdf(3),
    'plan.xlsx': workbook,
    'sites.csv': 'Site;Rent, net;Since\nHarbour;1,200;2024-01-01\nDepot;900;2024-02-01\n',
    'ملاحظات.txt': 'يحق للعميل إلغاء الاشتراك خلال أربعة عشر يوما.',
  };
  mkdirSync(folder, { recursive: true });
  for (const [name, content] of Object.entries(papers)) writeFileSync(join(folder, name), content);
  copyFileSync(REPORT, join(folder, basename(REPORT)));
  return [...Object.keys(papers), basename(REPORT)].map((name) => join(folder, name));
}

/** The page of a site. */
export const supportPage: RequestListener = (_request, response) => {
  const text = 'The support desk answers within four working hours. '.repeat(20);
  response.setHeader('content-type', 'text/html').end(`<title>Support</title><main><p>${text}</p></main>`);
};
