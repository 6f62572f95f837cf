/** Finds or installs the browser of the journeys. Run by itself it prints where it is. */
import { execFileSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { fileURLToPath } from 'node:url'

const { env, platform } = process

/** Chromium without windows: a page of it takes a third of the work. */
const SHELL = 'chromium-headless-shell'
const NAMES = [
  SHELL,
  'chrome-headless-shell',
  'google-chrome',
  'google-chrome-stable',
  'chromium',
  'chromium-browser',
  'chrome',
]
const PLACES = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  ...[env.PROGRAMFILES, env['PROGRAMFILES(X86)'], env.LOCALAPPDATA].flatMap((folder) =>
    folder ? [join(folder, 'Google/Chrome/Application/chrome.exe')] : [],
  ),
  '/opt/google/chrome/chrome',
  '/snap/bin/chromium',
]

function findBrowser() {
  if (env.CHROME_PATH) return env.CHROME_PATH
  const suffix = platform === 'win32' ? '.exe' : ''
  const onPath = (env.PATH ?? '')
    .split(delimiter)
    .flatMap((folder) => NAMES.map((name) => join(folder, name + suffix)))
  return [...onPath, ...PLACES].find((path) => existsSync(path) && starts(path))
}

/** Some systems keep a placeholder of that name, which only says how to install the browser. */
function starts(path) {
  return platform === 'win32' || /\d/.test(output(path, '--version'))
}

function output(command, ...args) {
  try {
    return execFileSync(command, args, { encoding: 'utf8', stdio: ['ignore', 'pipe', 'ignore'] })
  } catch {
    return ''
  }
}

/** Adds what is missing from Debian's packages: the browser, and letters for Chinese texts. */
function installMissing() {
  const hasBrowser = !!findBrowser()
  const missing = []
  if (platform === 'linux' && !output('fc-list', ':lang=zh')) {
    missing.push('fontconfig', 'fonts-noto-cjk', 'fonts-noto-color-emoji')
  }
  if (
    (hasBrowser && !missing.length) ||
    process.getuid?.() !== 0 ||
    !output('apt-get', '--version')
  )
    return
  const aptGet = (...args) =>
    execFileSync('apt-get', ['-qq', '-o', 'DPkg::Lock::Timeout=600', ...args], {
      env: { ...env, DEBIAN_FRONTEND: 'noninteractive' },
      stdio: ['ignore', 'ignore', 'inherit'],
    })
  try {
    console.error('Installing what the journeys need …')
    aptGet('update')
    if (!hasBrowser) missing.push(output('apt-cache', 'show', SHELL) ? SHELL : 'chromium')
    aptGet('install', '--yes', '--no-install-recommends', ...missing)
  } catch (error) {
    console.error(error.message)
  }
}

/** The path of a Chrome or Chromium; without one, ends with a line that says how to get it. */
export function browser() {
  installMissing()
  const found = findBrowser()
  if (found) return found
  console.error(
    'No browser for the journeys: install Chrome or Chromium, or set CHROME_PATH to it.',
  )
  return process.exit(1)
}

if (process.argv[1] === fileURLToPath(import.meta.url)) console.log(browser())
