/*
 * Runs the shared setup before and the teardown after tests.
 */
import { afterEach, beforeEach } from 'vitest'
import { beginTest, endTest } from './support'

beforeEach(beginTest)
afterEach(endTest)
