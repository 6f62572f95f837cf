/** `npm test`: types, lint, behaviour tests and browser journeys; the last line sums up the tests. */
import { execSync, spawn } from 'node:child_process'
import { mkdtempSync, openSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { install } from './install.mjs'

process.chdir(fileURLToPath(new URL('..', import.meta.url)))
install()

const folder = mkdtempSync(join(tmpdir(), 'morvane-test-'))
const running = new Set()
process.on('exit', () => {
  running.forEach(endTree)
  rmSync(folder, { recursive: true, force: true })
})
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => process.exit(130))

// The journeys find the app built, in a folder of its own: no other build is in its way.
process.env.BUILT_APP = join(folder, 'app')
const options = `--outDir "${process.env.BUILT_APP}" --bypass-lock`
const app = run('build', { minutes: 10, options })
const checks = [run('types', { minutes: 10 }), run('lint', { minutes: 5 })]
const unit = run('unit', { minutes: 25, tests: true, options: '--maxWorkers=75%' })
// Browsers want the cores for themselves.
const [built] = await Promise.all([app, unit])
const journeys = built.failed ? [] : [run('journeys', { minutes: 25, tests: true })]
const counts = await Promise.all([app, ...checks, unit, ...journeys])
const total = (kind) => counts.reduce((sum, count) => sum + count[kind], 0)
console.log(`${total('passed')} passed, ${total('failed')} failed`)
process.exit(total('failed') ? 1 : 0)

/** Runs a script of package.json and answers its tests' counts, where it has some. */
async function run(name, { minutes, tests, options = '' }) {
  const [printed, report] = [join(folder, `${name}.txt`), join(folder, `${name}.json`)]
  const reporting = `--reporter=default --reporter=json --outputFile.json="${report}"`
  const arguments_ = tests || options ? `-- ${tests ? reporting : ''} ${options}` : ''
  const output = openSync(printed, 'w')
  const started = Date.now()
  const step = spawn(`npm run --silent ${name} ${arguments_}`, {
    shell: true,
    // A group of its own, so that whatever it started can be ended with it.
    detached: process.platform !== 'win32',
    stdio: ['ignore', output, output],
    env: { ...process.env, ...(process.stdout.isTTY ? { FORCE_COLOR: '1' } : { NO_COLOR: '1' }) },
  })
  running.add(step)
  let isLate = false
  const timer = setTimeout(() => {
    isLate = true
    endTree(step)
  }, minutes * 60_000)
  const code = await new Promise((resolve) => step.on('exit', resolve))
  clearTimeout(timer)
  endTree(step)
  running.delete(step)

  const { numPassedTests: passed = 0, numFailedTests: failed = 0 } = readReport(report)
  const seconds = ((Date.now() - started) / 1000).toFixed(1)
  const outcome = isLate ? `not done in ${minutes} minutes` : code === 0 ? 'ok' : 'failed'
  console.log(`${name.padEnd(9)} ${outcome} (${seconds} s)`)
  if (code === 0) return { passed, failed }
  console.log(readFileSync(printed, 'utf8'))
  // What fails without a failed test (a type, a style, a file that does not load) counts as one.
  return { passed, failed: failed || 1 }
}

function readReport(file) {
  try {
    return JSON.parse(readFileSync(file, 'utf8'))
  } catch {
    return {}
  }
}

function endTree({ pid }) {
  try {
    if (process.platform === 'win32') execSync(`taskkill /T /F /PID ${pid}`, { stdio: 'ignore' })
    else process.kill(-pid, 'SIGKILL')
  } catch {
    // Nothing was left of it.
  }
}
