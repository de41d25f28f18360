// Writes an ONNX model of one operation. The numbers are field numbers of the ONNX protocol buffer messages.

export const FLOAT = 1;
export const INT64 = 7;

const IR_VERSION = 8;
const OPERATOR_SET = 14;

type Value = number | string | Uint8Array;

function varint(value: number): number[] {
  return value < 128 ? [value] : [(value % 128) + 128, ...varint(Math.floor(value / 128))];
}

function message(...fields: [field: number, value: Value][]): Buffer {
  return Buffer.concat(
    fields.map(([field, value]) => {
      if (typeof value === 'number') return Buffer.from([...varint(field * 8), ...varint(value)]);
      const bytes = Buffer.from(value);
      return Buffer.from([...varint(field * 8 + 2), ...varint(bytes.length), ...bytes]);
    }),
  );
}

function valueInfo([name, type]: [string, number]): Buffer {
  return message([1, name], [2, message([1, message([1, type])])]);
}

interface OneOperation {
  operation: string;
  input: [name: string, type: number];
  output: string;
  /** A constant matrix, which is the operation's first operand. */
  table?: number[][];
}

export function onnxModel({ operation, input, output, table }: OneOperation): Buffer {
  const operands = table ? ['table', input[0]] : [input[0]];
  const node = message(...operands.map((name): [number, Value] => [1, name]), [2, output], [4, operation]);
  const graph: [number, Value][] = [
    [1, node],
    [2, 'toy'],
    [11, valueInfo(input)],
    [12, valueInfo([output, FLOAT])],
  ];
  if (table) {
    const data = new Uint8Array(Float32Array.from(table.flat()).buffer);
    graph.push([5, message([1, table.length], [1, table[0]!.length], [2, FLOAT], [8, 'table'], [9, data])]);
  }
  return message([1, IR_VERSION], [7, message(...graph)], [8, message([2, OPERATOR_SET])]);
}
