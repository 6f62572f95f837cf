import type { PackagingColumn } from '@/records/packaging'
import { readJson, same } from '@/rules/loose'

/** Rules by which a form shows a column only with certain answers: "${7_box}=='纸盒'&&${8_n}>10". */

const REFERENCE = /\$\{([^}]*)\}/g
/** Quoted text with what it refers to, a reference, or one sign. */
const PIECES = /'(?:\$\{[^}]*\}|[^'])*'|\$\{[^}]*\}|[^]/g

const precedence = new Map([
  ['||', 1],
  ['&&', 2],
  ['===', 3],
  ['==', 3],
  ['!==', 3],
  ['!=', 3],
  ['>', 4],
  ['<', 4],
])
/** Two of these are cut out of a rule like the others, and yet read as values. */
const isOperatorText = (text: string) => precedence.has(text) || text === '>=' || text === '<='

type Operand = string | number | boolean | undefined
type ValueOf = (reference: string) => string | undefined

/** Whether a column shows among the answers of now. */
export function getColumnRules(id: PackagingColumn['id'], columns: PackagingColumn[]): boolean {
  const rules = columns.find((column) => same(column.id, id))?.rules
  const { showRules } = readJson<{ showRules?: string }>(rules, {})
  if (!showRules) return true
  return evaluate(showRules, (reference) => {
    const [referred] = reference.split('_')
    return columns.find((column) => same(column.id, referred))?.submitValue
  })
}

/**
 * Whether an expression holds; one that can't be worked out doesn't. A value that it refers to counts as
 * one operand, whatever somebody has typed.
 */
export function evaluate(expression: string, valueOf: ValueOf = () => undefined): boolean {
  try {
    return !!result(inOrder(tokensOf(expression, valueOf)))
  } catch (error) {
    console.warn('Error evaluating expression:', (error as Error).message)
    return false
  }
}

function tokensOf(expression: string, valueOf: ValueOf): string[] {
  const tokens: string[] = []
  let current = ''
  const end = () => {
    if (current) tokens.push(current)
    current = ''
  }
  const filled = (piece: string) =>
    piece.replace(REFERENCE, (_, reference: string) => {
      const value = valueOf(reference)
      return value ? `'${value}'` : ' '
    })
  for (const piece of expression.match(PIECES) ?? []) {
    if (piece === '(' || piece === ')') {
      end()
      tokens.push(piece)
    } else if (/^[><=!&|]$/.test(piece)) {
      if (!isOperatorText(current + piece) || !current) end()
      current += piece
    } else {
      if (isOperatorText(current)) end()
      current += filled(piece)
    }
  }
  end()
  return tokens
}

/** Operands first, each operator behind its two. */
function inOrder(tokens: string[]): string[] {
  const output: string[] = []
  const waiting: string[] = []
  for (const token of tokens) {
    if (token === '(') waiting.push(token)
    else if (token === ')') {
      while (waiting.length && waiting.at(-1) !== '(') output.push(waiting.pop()!)
      waiting.pop()
    } else if (precedence.has(token)) {
      while (precedence.get(waiting.at(-1)!)! >= precedence.get(token)!) output.push(waiting.pop()!)
      waiting.push(token)
    } else output.push(token)
  }
  return [...output, ...waiting.reverse()]
}

function result(tokens: string[]): Operand {
  const values: Operand[] = []
  for (const token of tokens) {
    if (token !== '(' && !precedence.has(token)) {
      values.push(token)
      continue
    }
    const right = values.pop()
    const left = values.pop()
    values.push(applied(token, read(left), read(right)))
  }
  return values.at(-1)
}

function read(operand: Operand): string | number {
  if (typeof operand === 'boolean') return Number(operand)
  if (operand !== undefined && !Number.isNaN(Number(operand))) return Number(operand)
  const quoted = /^'([^]*)'$/.exec(String(operand))
  if (!quoted) throw new Error(`Invalid operand: ${operand}`)
  return quoted[1]!
}

function applied(operator: string, left: string | number, right: string | number): boolean {
  const isSameKind = typeof left === typeof right
  const isEqual = isSameKind ? left === right : Number(left) === Number(right)
  switch (operator) {
    case '&&':
      return !!left && !!right
    case '||':
      return !!left || !!right
    case '===':
      return isSameKind && isEqual
    case '!==':
      return !(isSameKind && isEqual)
    case '==':
      return isEqual
    case '!=':
      return !isEqual
    case '>':
      return left > right
    case '<':
      return left < right
    default:
      throw new Error(`Unknown operator: ${operator}`)
  }
}
