import { expect, it } from 'vitest';
import { findPart, readArchive } from '../../../core/archive/read-zip.ts';
import { writeArchive } from '../../../core/archive/zip.ts';
import { formatDocx, type LettersToChange } from './word-letters.ts';

const STYLES = `<w:styles><w:docDefaults><w:rPrDefault><w:rPr><w:sz w:val="22"/></w:rPr></w:rPrDefault></w:docDefaults>
<w:style w:type="paragraph" w:styleId="Title"><w:rPr><w:sz w:val="48"/></w:rPr></w:style></w:styles>`;

function formatted(body: string, wanted: Partial<LettersToChange>, styles = STYLES) {
  const file = writeArchive([
    { name: 'word/document.xml', data: Buffer.from(`<w:document><w:body>${body}</w:body></w:document>`) },
    { name: 'word/styles.xml', data: Buffer.from(styles) },
  ]);
  const { bytes, count } = formatDocx(file, { find: '', ...wanted });
  const partOf = (name: string) => String(findPart(readArchive(bytes), `word/${name}.xml`));
  return {
    count,
    text: partOf('document').replace(/<\/?w:(?:document|body)>/g, ''),
    styles: partOf('styles'),
  };
}

it('gives words another look, in the middle of a run and across several, and keeps what they had', () => {
  const body =
    '<w:p><w:r><w:rPr><w:i/><w:u w:val="single"/></w:rPr><w:t>By 20 May</w:t></w:r><w:r><w:tab/><w:t>2027 &amp; on</w:t></w:r></w:p>';
  const { count, text } = formatted(body, { find: 'may 2027', bold: true, size: 14 });
  const look = '<w:b w:val="1"/><w:bCs w:val="1"/>';
  const size = '<w:sz w:val="28"/><w:szCs w:val="28"/>';
  expect(count).toBe(1);
  expect(text).toBe(
    [
      '<w:p><w:r><w:rPr><w:i/><w:u w:val="single"/></w:rPr><w:t xml:space="preserve">By 20 </w:t></w:r>',
      `<w:r><w:rPr>${look}<w:i/>${size}<w:u w:val="single"/></w:rPr><w:t xml:space="preserve">May</w:t></w:r>`,
      `<w:r><w:rPr>${look}${size}</w:rPr><w:tab/><w:t xml:space="preserve">2027</w:t></w:r>`,
      '<w:r><w:t xml:space="preserve"> &amp; on</w:t></w:r></w:p>',
    ].join(''),
  );
  expect(formatted(body, { find: 'June', bold: true }).count).toBe(0);
});

it('makes all letters larger, and leaves a title as much larger as it was', () => {
  const body =
    '<w:p><w:pPr><w:pStyle w:val="Title"/></w:pPr><w:r><w:t>Pills</w:t></w:r></w:p><w:p><w:r><w:t>One in the morning</w:t></w:r></w:p><w:p><w:r><w:rPr><w:sz w:val="11"/></w:rPr><w:t>small</w:t></w:r></w:p>';
  const { text, styles } = formatted(body, { size: 16 });
  expect(Array.from(styles.matchAll(/w:sz w:val="(\d+)"/g), ([, size]) => size)).toEqual(['32', '58']);
  expect(text).toContain('<w:sz w:val="16"/>');
  // Word takes 10 points where a file names no size.
  expect(
    formatted(
      body,
      { size: 16 },
      '<w:styles><w:docDefaults><w:rPrDefault><w:rPr><w:lang/></w:rPr></w:rPrDefault></w:docDefaults></w:styles>',
    ).styles,
  ).toContain('<w:sz w:val="32"/><w:szCs w:val="32"/><w:lang/>');
});

it('keeps what a run was before a tracked change whole', () => {
  const was = '<w:rPrChange w:id="1"><w:rPr><w:u w:val="single"/></w:rPr></w:rPrChange>';
  const body = `<w:p><w:r><w:rPr><w:i/>${was}</w:rPr><w:t>May</w:t></w:r></w:p>`;
  expect(formatted(body, { find: 'May', bold: true }).text).toBe(
    `<w:p><w:r><w:rPr><w:b w:val="1"/><w:bCs w:val="1"/><w:i/>${was}</w:rPr><w:t>May</w:t></w:r></w:p>`,
  );
});
