/** What an empty state says. A line whose key is there is drawn; `text2` and `text3` can be tapped. */
export interface EmptyData {
  /** One of the app's drawings by name, or the address of the picture whose place it takes. */
  icon?: string
  text1?: string
  text2?: string
  text3?: string
  text4?: string
  text5?: string
}
