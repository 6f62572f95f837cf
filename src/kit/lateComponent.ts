import { defineAsyncComponent, type Component } from 'vue'
import { late } from './late'

/** A component whose file is fetched when it first shows; `waiting` stands in its place until then. */
export const lateComponent = <T extends Component>(
  fetchFile: () => Promise<{ default: T }>,
  waiting?: Component,
): T => defineAsyncComponent<T>({ loader: () => late(fetchFile), loadingComponent: waiting })
