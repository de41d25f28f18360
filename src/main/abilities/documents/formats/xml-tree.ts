// A document's XML as a tree, for a change that has to know what lies in what. Written out again, all that was not changed
// keeps its bytes.
import { tagsOf } from './xml.ts';

export interface XmlNode {
  name: string;
  attributes: string;
  /** Its tags as they are written. */
  open: string;
  close: string;
  content: (XmlNode | string)[];
}

export const isNode = (each: XmlNode | string | undefined): each is XmlNode => typeof each === 'object';

export const childrenOf = ({ content }: XmlNode): XmlNode[] => content.filter(isNode);

export const childOf = (node: XmlNode | undefined, ...names: readonly string[]): XmlNode | undefined =>
  node && childrenOf(node).find(({ name }) => names.includes(name));

/** Throws for a text whose elements do not close as they opened. */
export function parseTree(xml: string): XmlNode {
  const root: XmlNode = { name: '', attributes: '', open: '', close: '', content: [] };
  const open = [root];
  let end = 0;
  for (const tag of tagsOf(xml)) {
    if (/^[?!]/.test(tag.name)) continue;
    const around = open.at(-1) ?? root;
    if (tag.start > end) around.content.push(xml.slice(end, tag.start));
    end = tag.end;
    const written = xml.slice(tag.start, tag.end);
    if (tag.kind === 'close') {
      if (around.name !== tag.name) throw new Error('a part of that file is damaged');
      around.close = written;
      open.pop();
      continue;
    }
    const node = { name: tag.name, attributes: tag.attributes, open: written, close: '', content: [] };
    around.content.push(node);
    if (tag.kind === 'open') open.push(node);
  }
  if (open.length > 1) throw new Error('a part of that file is damaged');
  root.content.push(xml.slice(end));
  return root;
}

export function writeTree(root: XmlNode): string {
  const parts: string[] = [];
  const write = ({ open, content, close }: XmlNode) => {
    parts.push(open);
    for (const each of content) {
      if (isNode(each)) write(each);
      else parts.push(each);
    }
    parts.push(close);
  };
  write(root);
  return parts.join('');
}
