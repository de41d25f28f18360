// A picture in a Word document, in the line of its text.
import { escapeXml } from '../../../../shared/text/escape-xml.ts';
import { pictureSize, type Picture } from '../text/pictures.ts';
import type { InlineSpan } from '../text/spans.ts';
import type { WordContext } from './docx.ts';
import { TWIPS } from './package-parts.ts';

/** In a point. Word measures drawings in them. */
const UNITS = 12_700;

const DRAWING = 'http://schemas.openxmlformats.org/drawingml/2006';

export interface DocPicture extends Picture {
  id: string;
  /** In the package, from the folder of the document's text. */
  file: string;
}

export function pictureXml(
  picture: Picture,
  span: InlineSpan,
  { draft, media, indent }: WordContext,
): string {
  const number = media.length + 1;
  const id = `rIdPicture${number}`;
  media.push({ ...picture, id, file: `media/picture${number}.${picture.type}` });
  const { width, height } = pictureSize(picture, span, draft, indent / TWIPS);
  const [cx, cy] = [width * UNITS, height * UNITS].map(Math.round);
  const name = `id="${number}" name="Picture ${number}" descr="${escapeXml(span.text)}"`;
  return [
    `<w:r><w:drawing><wp:inline xmlns:wp="${DRAWING}/wordprocessingDrawing" distT="0" distB="0" distL="0" distR="0">`,
    `<wp:extent cx="${cx}" cy="${cy}"/><wp:docPr ${name}/>`,
    `<a:graphic xmlns:a="${DRAWING}/main"><a:graphicData uri="${DRAWING}/picture"><pic:pic xmlns:pic="${DRAWING}/picture">`,
    `<pic:nvPicPr><pic:cNvPr ${name}/><pic:cNvPicPr/></pic:nvPicPr>`,
    `<pic:blipFill><a:blip r:embed="${id}"/><a:stretch><a:fillRect/></a:stretch></pic:blipFill>`,
    `<pic:spPr><a:xfrm><a:off x="0" y="0"/><a:ext cx="${cx}" cy="${cy}"/></a:xfrm><a:prstGeom prst="rect"><a:avLst/></a:prstGeom></pic:spPr>`,
    '</pic:pic></a:graphicData></a:graphic></wp:inline></w:drawing></w:r>',
  ].join('');
}
