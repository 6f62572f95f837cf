import { execSync } from 'node:child_process'
import { readFileSync } from 'node:fs'

/** Installs the packages when they are missing or no longer those of package-lock.json. */
export function install() {
  if (isUpToDate()) return
  console.log('Installing packages …')
  execSync('npm ci --include=dev --no-audit --no-fund --loglevel=error', {
    cwd: new URL('..', import.meta.url),
    stdio: ['ignore', 'ignore', 'inherit'],
  })
}

/** npm notes in node_modules what it has installed; packages for other systems are not among it. */
function isUpToDate() {
  try {
    const installed = packages('../node_modules/.package-lock.json')
    return Object.entries(packages('../package-lock.json')).every(
      ([folder, { integrity, optional }]) =>
        !folder || optional || installed[folder]?.integrity === integrity,
    )
  } catch {
    return false
  }
}

const packages = (file) => JSON.parse(readFileSync(new URL(file, import.meta.url), 'utf8')).packages
