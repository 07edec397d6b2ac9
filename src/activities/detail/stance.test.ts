import { expect, it } from 'vitest'
import { countdownText, stanceOf, type Stance, type Standing } from './stance'

const open: Standing = { status: 2, registrationForm: 1, full: false, signStatus: null, signedIn: false }

it.each<[Partial<Standing>, Stance]>([
  [{}, 'open'],
  [{ full: true }, 'full'],
  [{ full: true, signStatus: 1 }, 'registered'],
  [{ full: true, signStatus: 2 }, 'waiting'],
  [{ full: true, signStatus: 3 }, 'promoted'],
  [{ signStatus: 1, signedIn: true }, 'signedIn'],
  [{ status: 3, signStatus: 1 }, 'attending'],
  [{ status: 3, signStatus: 3 }, 'closed'],
  [{ status: 4, signStatus: 1 }, 'shareOnly'],
  [{ status: 5, signStatus: 1 }, 'cancelled'],
  [{ status: 5, registrationForm: 3 }, 'shareOnly'],
  [{ status: 1 }, 'draft'],
])('%o is %s', (given, stance) => expect(stanceOf({ ...open, ...given })).toBe(stance))

it.each([
  [27 * 3600_000, '1天'],
  [86_399_999, '23:59:59'],
  [3545_000, '00:59:05'],
  [-1, '00:00:00'],
  [NaN, '00:00:00'],
])('writes %d ms as %s', (left, text) => expect(countdownText(left)).toBe(text))
