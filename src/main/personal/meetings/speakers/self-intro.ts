// "Hey, it's Maya from sales": the name by which somebody introduces themselves.

const THIS_IS = String.raw`(?:[Tt]his is|[Ii]t'?s|[Ii]'?m)`;
const NAME = String.raw`(\p{Lu}[\p{L}'’-]{1,20})`;

const SHAPES = [
  new RegExp(String.raw`\b(?:[Hh]i|[Hh]ey|[Hh]ello)[,\s]+${THIS_IS}\s+${NAME}`, 'u'),
  new RegExp(String.raw`^\s*${THIS_IS}\s+${NAME}(?![\p{L}\p{N}_])`, 'u'),
];

/** Only scripts with capital letters tell a name from another word. */
export function selfIntroName(text: string): string | null {
  const straight = text.replaceAll('’', "'");
  for (const shape of SHAPES) {
    const name = shape.exec(straight)?.[1];
    if (name) return name;
  }
  return null;
}
