// The package brings no types. These are the parts that the tests compare with.
declare module 'culori' {
  export function converter(
    mode: 'oklch',
  ): (colour: string) => { l: number; c: number; h?: number } | undefined;
  export function wcagContrast(first: string, second: string): number;
}
