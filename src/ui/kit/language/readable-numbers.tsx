// A text with its paths, phone numbers and signed numbers in the order in which they are read, also in an Arabic line.
import { aroundPaths } from '../../../shared/language/direction.ts';
import { aroundNumbers } from '../../../shared/language/number-order.ts';

export function ReadableNumbers({ text }: { text: string }) {
  const pieces = aroundPaths(text).flatMap((piece, index) =>
    index % 2 === 0 ? aroundNumbers(piece) : piece,
  );
  return pieces.map((piece, index) =>
    index % 2 === 0 ? (
      piece
    ) : (
      <bdi key={index} dir="ltr">
        {piece}
      </bdi>
    ),
  );
}
