/** Colours of the whole app. A page names them as `text-soft`, `bg-brand-tint`, never by value. */
export const colors = {
  brand: { DEFAULT: '#1265EB', pressed: '#1C50C0', tint: '#E8EFFF' },
  success: { DEFAULT: '#05B128', tint: '#E1F6E5' },
  price: { DEFAULT: '#FF6C22', tint: '#FFF1E8' },
  danger: { DEFAULT: '#E75356', tint: '#FDE9EA' },
  gold: { DEFAULT: '#C68A00', tint: '#FFF5D9' },
  teal: { DEFAULT: '#0A9E8A', tint: '#E0F7F2' },
  /** Of a rating. */
  star: '#FFB020',
  ink: '#171D25',
  soft: '#596273',
  faint: '#8A929E',
  line: '#E9EDF3',
  page: '#F5F8FC',
  mute: '#ECEFF6',
  white: '#FFFFFF',
  black: '#000000',
  transparent: 'transparent',
  current: 'currentColor',
}

/** One rpx is 1/750 of the app's column; every size in the app is written in container units. */
export const rpx = (size: number) => `${Math.round((size / 7.5) * 1e4) / 1e4}cqw`
