import type { Phone } from './fixtures'

/** The sweep's steps on a page that stays blank until something is searched. */
export const searching = (text: string) => async (phone: Phone) => {
  await phone.screen.getByRole('searchbox').fill(text)
  await phone.page.keyboard.press('Enter')
}
