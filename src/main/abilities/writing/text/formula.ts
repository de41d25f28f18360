// Formulas as models write them, in TeX: "\frac{3}{8}", "x^2". Read as far as letters, school and work need it.

export type FormulaPart =
  | { is: 'number' | 'letter' | 'sign' | 'words'; text: string }
  | { is: 'fraction'; over: Formula; under: Formula }
  | { is: 'root'; of: Formula; degree: Formula }
  | { is: 'raised' | 'lowered'; base: FormulaPart; by: Formula };
export type Formula = readonly FormulaPart[];

const SIGNS: Readonly<Record<string, string>> = {
  times: '×',
  div: '÷',
  cdot: '·',
  pm: '±',
  mp: '∓',
  ast: '∗',
  le: '≤',
  leq: '≤',
  ge: '≥',
  geq: '≥',
  ne: '≠',
  neq: '≠',
  approx: '≈',
  sim: '∼',
  equiv: '≡',
  to: '→',
  rightarrow: '→',
  Rightarrow: '⇒',
  leftrightarrow: '↔',
  Leftrightarrow: '⇔',
  infty: '∞',
  sum: '∑',
  prod: '∏',
  int: '∫',
  in: '∈',
  cup: '∪',
  cap: '∩',
  subset: '⊂',
  angle: '∠',
  perp: '⊥',
  parallel: '∥',
  circ: '°',
  degree: '°',
  ldots: '…',
  dots: '…',
  cdots: '⋯',
  percent: '%',
  therefore: '∴',
  partial: '∂',
  Delta: 'Δ',
  Omega: 'Ω',
  Sigma: 'Σ',
  Phi: 'Φ',
  Pi: 'Π',
};
const LETTERS: Readonly<Record<string, string>> = {
  alpha: 'α',
  beta: 'β',
  gamma: 'γ',
  delta: 'δ',
  epsilon: 'ε',
  varepsilon: 'ε',
  eta: 'η',
  theta: 'θ',
  lambda: 'λ',
  mu: 'μ',
  nu: 'ν',
  pi: 'π',
  rho: 'ρ',
  sigma: 'σ',
  tau: 'τ',
  phi: 'φ',
  varphi: 'φ',
  chi: 'χ',
  psi: 'ψ',
  omega: 'ω',
};
/** They change how something looks, or how much room it has. */
const LAYOUT = new Set(['left', 'right', 'big', 'Big', 'bigg', 'displaystyle', 'limits', 'boxed', 'mathbf']);
/** As between a number and its unit. */
const SPACES: Readonly<Record<string, string>> = {
  '\\,': '\u2009',
  '\\:': '\u2005',
  '\\;': '\u2004',
  '\\ ': '\u00A0',
  '~': '\u00A0',
  '\\quad': '\u2003',
  '\\qquad': '\u2003\u2003',
};
/** Room for an answer. */
const GAP = '____';
const TOKEN = /\\text\s*\{([^{}\\$]*)\}|\\([A-Za-z]+)|\\(.)|(\d+(?:[.,]\d+)*)|(\p{L})|(\S)|\s+/gsu;

interface Token {
  command?: string;
  text: string;
  /** A "brace" holds things together and is not seen. "\{" is a sign. */
  is?: 'number' | 'letter' | 'sign' | 'words' | 'brace';
}

function tokensOf(tex: string): Token[] {
  // "9{,}81" is how TeX writes a comma between digits.
  return Array.from(tex.replaceAll('{,}', ',').matchAll(TOKEN)).flatMap(
    ([text, words, command, escaped, number, letter, sign]): Token[] => {
      if (words !== undefined) return [{ is: 'words', text: words.replaceAll(' ', '\u00A0') }];
      const space = SPACES[text];
      if (space) return [{ is: 'words', text: space }];
      if (command) return [{ command, text }];
      // "\!" takes room away.
      if (escaped) return escaped === '!' ? [] : [{ is: 'sign', text: escaped }];
      if (number) return [{ is: 'number', text: number }];
      if (letter) return [{ is: 'letter', text: letter }];
      if (sign === '{' || sign === '}') return [{ is: 'brace', text: sign }];
      return sign ? [{ is: 'sign', text: sign === '-' ? '−' : sign === '*' ? '×' : sign }] : [];
    },
  );
}

class FormulaReader {
  readonly #tokens: Token[];

  constructor(tex: string) {
    this.#tokens = tokensOf(tex);
  }

  /** Up to a closing mark, or to the end. */
  all(close?: string): FormulaPart[] {
    const parts: FormulaPart[] = [];
    while (this.#tokens.length > 0) {
      const next = this.#tokens[0];
      if (!next?.command && next?.text === close && (close !== '}' || next?.is === 'brace')) {
        this.#tokens.shift();
        break;
      }
      const script = next?.is === 'sign' && { '^': 'raised' as const, _: 'lowered' as const }[next.text];
      if (script) {
        this.#tokens.shift();
        const base = parts.pop() ?? { is: 'words', text: '' };
        parts.push({ is: script, base, by: this.#argument() });
      } else parts.push(...this.#part());
    }
    return parts;
  }

  #argument(): FormulaPart[] {
    if (this.#tokens[0]?.is !== 'brace') return this.#part();
    this.#tokens.shift();
    return this.all('}');
  }

  #part(): FormulaPart[] {
    const token = this.#tokens.shift();
    if (!token) return [];
    const { command, text, is } = token;
    if (is === 'brace') return text === '{' ? this.all('}') : [];
    if (is) return [{ is, text }];
    if (!command || LAYOUT.has(command)) return [];
    if (/^[dtc]?frac$/.test(command))
      return [{ is: 'fraction', over: this.#argument(), under: this.#argument() }];
    if (command === 'sqrt') {
      const hasDegree = this.#tokens[0]?.text === '[';
      if (hasDegree) this.#tokens.shift();
      return [{ is: 'root', degree: hasDegree ? this.all(']') : [], of: this.#argument() }];
    }
    if (/^(?:text|mathrm|operatorname|textbf|mathit)$/.test(command)) return upright(this.#argument());
    if (command === 'ce') return upright(asChemistry(this.#argument()));
    if (command === 'hspace') {
      this.#argument();
      return [{ is: 'words', text: GAP }];
    }
    const letter = LETTERS[command];
    if (letter) return [{ is: 'letter', text: letter }];
    const sign = SIGNS[command];
    if (sign) return [{ is: 'sign', text: sign }];
    // What is not known here mostly changes the look of what it holds.
    return this.#tokens[0]?.is === 'brace' ? this.#argument() : [{ is: 'words', text: command }];
  }
}

/** With letters that stand for themselves, as in a unit, and not for a number. */
function upright(formula: Formula): FormulaPart[] {
  const parts: FormulaPart[] = [];
  for (const part of formula) {
    const last = parts.at(-1);
    if (part.is === 'raised' || part.is === 'lowered')
      parts.push({ ...part, base: upright([part.base])[0] ?? part.base, by: upright(part.by) });
    else if (part.is !== 'letter' && part.is !== 'words') parts.push(part);
    else if (last?.is === 'words') parts[parts.length - 1] = { is: 'words', text: last.text + part.text };
    else parts.push({ is: 'words', text: part.text });
  }
  return parts;
}

/** "2H2 + O2 -> 2H2O": a number behind a letter or a bracket counts what stands before it. */
function asChemistry(formula: Formula): FormulaPart[] {
  const parts: FormulaPart[] = [];
  for (const part of formula) {
    const last = parts.at(-1);
    const isCounted = last?.is === 'letter' || (last?.is === 'sign' && /[)\]]/.test(last.text));
    if (part.is === 'number' && last && isCounted)
      parts[parts.length - 1] = { is: 'lowered', base: last, by: [part] };
    else if (part.is === 'sign' && part.text === '>' && last?.is === 'sign' && last.text === '−')
      parts[parts.length - 1] = { is: 'sign', text: '→' };
    else parts.push(part);
  }
  return parts;
}

export function readFormula(tex: string): Formula {
  return new FormulaReader(tex).all();
}

const RAISED: Readonly<Record<string, string>> = {
  0: '⁰',
  1: '¹',
  2: '²',
  3: '³',
  4: '⁴',
  5: '⁵',
  6: '⁶',
  7: '⁷',
  8: '⁸',
  9: '⁹',
  '−': '⁻',
};
const SPACED = /^[=<>≤≥≠≈+−×÷±·→⇒]$/;

/** In one line: "3/8 + 1/8". */
export function formulaText(formula: Formula): string {
  const grouped = (part: Formula) => {
    const text = formulaText(part);
    return part.length > 1 ? `(${text})` : text;
  };
  return formula
    .map((part, at) => {
      switch (part.is) {
        case 'fraction':
          return `${grouped(part.over)}/${grouped(part.under)}`;
        case 'root':
          return `${part.degree.length > 0 ? formulaText(part.degree) : ''}√${grouped(part.of)}`;
        case 'raised': {
          const by = formulaText(part.by);
          const digits = Array.from(by, (digit) => RAISED[digit]);
          return (
            formulaText([part.base]) + (digits.every(Boolean) ? digits.join('') : `^${grouped(part.by)}`)
          );
        }
        case 'lowered':
          return `${formulaText([part.base])}_${grouped(part.by)}`;
        case 'sign':
          return at > 0 && SPACED.test(part.text) ? ` ${part.text} ` : part.text;
        default:
          return part.text;
      }
    })
    .join('');
}

/** "3 + 4 =" waits for an answer, and programs that draw formulas would mark it as missing. */
export function withoutLastSign(formula: Formula): { formula: Formula; rest: string } {
  const last = formula.at(-1);
  return last?.is === 'sign' && SPACED.test(last.text)
    ? { formula: formula.slice(0, -1), rest: ` ${last.text}` }
    : { formula, rest: '' };
}
