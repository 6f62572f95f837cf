/** A typed name, search word or remark without punctuation and blanks; a missing one stays missing. */
export const excludeSpecial = <Text extends string | null | undefined>(text: Text): Text =>
  text?.replace(/[!-/:-@[-`{-~\s！￥…（）—【】；：。，、？]/g, '') as Text
