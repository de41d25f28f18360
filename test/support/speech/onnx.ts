// Writes small ONNX models. The numbers are field numbers of the ONNX protocol buffer messages.

export const FLOAT = 1;
export const INT64 = 7;

const IR_VERSION = 8;
const OPERATOR_SET = 14;
const INTEGER = 2;
const INTEGERS = 7;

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

interface Operation {
  type: string;
  /** Names of inputs, constants and earlier outputs. */
  inputs: string[];
  output: string;
  attributes?: Record<string, number | number[]>;
}

interface Graph {
  input: [name: string, type: number];
  /** In the order in which they run. The last one's output is the model's. */
  operations: Operation[];
  /** Constant matrices. */
  tables?: Record<string, number[][]>;
}

function attribute([name, value]: [string, number | number[]]): Buffer {
  return typeof value === 'number'
    ? message([1, name], [3, value], [20, INTEGER])
    : message([1, name], ...value.map((each): [number, Value] => [8, each]), [20, INTEGERS]);
}

function node({ type, inputs, output, attributes = {} }: Operation): Buffer {
  return message(
    ...inputs.map((name): [number, Value] => [1, name]),
    [2, output],
    [4, type],
    ...Object.entries(attributes).map((each): [number, Value] => [5, attribute(each)]),
  );
}

function constant([name, table]: [string, number[][]]): Buffer {
  const data = new Uint8Array(Float32Array.from(table.flat()).buffer);
  return message([1, table.length], [1, table[0]!.length], [2, FLOAT], [8, name], [9, data]);
}

export function onnxGraph({ input, operations, tables = {} }: Graph): Buffer {
  const graph = message(
    ...operations.map((each): [number, Value] => [1, node(each)]),
    [2, 'toy'],
    ...Object.entries(tables).map((each): [number, Value] => [5, constant(each)]),
    [11, valueInfo(input)],
    [12, valueInfo([operations.at(-1)!.output, FLOAT])],
  );
  return message([1, IR_VERSION], [7, graph], [8, message([2, OPERATOR_SET])]);
}

interface OneOperation {
  operation: string;
  input: [name: string, type: number];
  output: string;
  /** A constant matrix, which is the operation's first operand. */
  table?: number[][];
}

export function onnxModel({ operation, input, output, table }: OneOperation): Buffer {
  const inputs = table ? ['table', input[0]] : [input[0]];
  return onnxGraph({
    input,
    operations: [{ type: operation, inputs, output }],
    ...(table && { tables: { table } }),
  });
}
