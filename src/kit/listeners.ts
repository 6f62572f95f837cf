type Handler = (...values: any[]) => unknown

/** Who listens to what happens, each event under its name. */
export class Listeners<Events extends Record<keyof Events, Handler>> {
  private readonly handlers: { [Name in keyof Events]?: Events[Name][] } = {}

  /** The answered function takes the handler off again. */
  readonly on = <Name extends keyof Events>(name: Name, handler: Events[Name]): (() => void) => {
    ;(this.handlers[name] ??= []).push(handler)
    return () => this.off(name, handler)
  }

  off<Name extends keyof Events>(name: Name, handler: Events[Name]): void {
    const handlers = this.to(name)
    const index = handlers.indexOf(handler)
    if (index >= 0) handlers.splice(index, 1)
  }

  /** The handlers of an event, the one registered last at the end. */
  to<Name extends keyof Events>(name: Name): Events[Name][] {
    return this.handlers[name] ?? []
  }

  /** Runs the handlers in order; one that throws takes none of the others along. */
  tell<Name extends keyof Events>(name: Name, ...values: Parameters<Events[Name]>): void {
    for (const handler of this.to(name).slice()) {
      try {
        const going = handler(...values)
        if (going instanceof Promise) going.catch(report)
      } catch (error) {
        report(error)
      }
    }
  }
}

const report = (error: unknown): void => console.error(error)
