// A picture in a Word document, in the line of its text.
import { escapeXml } from '../../../../shared/text/escape-xml.ts';
import { PAGE_WIDTH } from '../design/table-layout.ts';
import type { Picture } from '../text/pictures.ts';
import type { WordContext } from './docx.ts';

/** Word measures drawings in these: 914,400 to an inch. */
const UNITS = { pixel: 9525, point: 12_700 };
/** No picture is taller than this, so that it fits a page with its heading. */
const TALLEST_POINTS = { upright: 600, landscape: 380 };

const DRAWING = 'http://schemas.openxmlformats.org/drawingml/2006';

export interface DocPicture extends Picture {
  id: string;
  /** In the package, from the folder of the document's text. */
  file: string;
}

export function pictureXml(picture: Picture, words: string, { draft, media, indent }: WordContext): string {
  const number = media.length + 1;
  const id = `rIdPicture${number}`;
  media.push({ ...picture, id, file: `media/picture${number}.${picture.type}` });
  const turn = draft.landscape ? 'landscape' : 'upright';
  const room = (PAGE_WIDTH[turn] - indent / 20) * UNITS.point;
  const [width, height] = [picture.width * UNITS.pixel, picture.height * UNITS.pixel];
  const scale = Math.min(1, room / width, (TALLEST_POINTS[turn] * UNITS.point) / height);
  const [cx, cy] = [width * scale, height * scale].map(Math.round);
  const name = `id="${number}" name="Picture ${number}" descr="${escapeXml(words)}"`;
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
