/** Content of an empty state. A line is drawn if its key is present; `text2` and `text3` are buttons. */
export interface EmptyData {
  /** A drawing's name, or an image path whose file name selects the drawing. */
  icon?: string
  text1?: string
  text2?: string
  text3?: string
  text4?: string
  text5?: string
}
