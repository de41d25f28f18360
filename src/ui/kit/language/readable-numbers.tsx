// A text with its phone numbers and signed numbers in the order in which they are read, also in an Arabic line.
import { aroundNumbers } from '../../../shared/language/number-order.ts';

export function ReadableNumbers({ text }: { text: string }) {
  return aroundNumbers(text).map((piece, index) =>
    index % 2 === 0 ? (
      piece
    ) : (
      <bdi key={index} dir="ltr">
        {piece}
      </bdi>
    ),
  );
}
