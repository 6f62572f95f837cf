/** One page of the app: its route and how its window looks. */
export interface PageRow {
  /** Folder, page and file without a leading slash: "product/detail/detail". */
  route: string
  title: string
  /** One of the pages of the tab bar: created once, kept while the user moves about. */
  tab?: true
  /** The page draws its own top bar; its content starts under the status bar. */
  ownBar?: true
  textStyle?: 'white' | 'black'
  barColor?: string
  titleAlign?: 'center' | 'left'
  noBounce?: true
  /** The page slides up under the soft keyboard instead of shrinking. */
  keyboardPans?: true
  /**
   * The page acts for a business: for whom, for which store and with which rights is known before it
   * asks for anything. "only" staff have a use for it, and anybody else reads so in its place, or
   * others "also".
   */
  business?: 'only' | 'also'
  /** Without this right in the business nobody has a use for the page. */
  right?: string
  /** What it has read when it was opened stays: nothing is read anew because time has passed. */
  asOpened?: true
  /** The page wears the tenant's colours. */
  themed?: true
}
