import { afterAll, afterEach } from 'vitest'
import { beginFile, endFile, endTest } from './support'

await beginFile()
afterEach(endTest)
afterAll(endFile)
