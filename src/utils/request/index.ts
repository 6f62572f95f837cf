/** The client core's single door: configuration, storage, requests, sign-in state. */
export * from './environment'
export * from './notices'
export * from './road'
export * from './session'
export * from './signIn'
export * from './storage'
export * from './tabs'
export * from './text'
