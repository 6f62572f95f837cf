import { spawnSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'

const at = (path) => new URL(`../${path}`, import.meta.url)

/** Installs the packages when they are missing or no longer those of package-lock.json. */
export function install() {
  if (isUpToDate()) return
  console.log('Installing packages …')
  const { status } = spawnSync('npm ci --include=dev --no-audit --no-fund --loglevel=error', {
    cwd: at(''),
    shell: true,
    stdio: ['ignore', 'ignore', 'inherit'],
  })
  if (status !== 0) process.exit(status ?? 1)
}

/** npm notes in node_modules what it has installed; packages for other systems are not among it. */
function isUpToDate() {
  try {
    const installed = packages('node_modules/.package-lock.json')
    return Object.entries(packages('package-lock.json')).every(
      ([folder, { integrity, optional }]) =>
        !folder ||
        optional ||
        (installed[folder]?.integrity === integrity && existsSync(at(folder))),
    )
  } catch {
    return false
  }
}

const packages = (file) => JSON.parse(readFileSync(at(file), 'utf8')).packages
