// Chooses the colours of a picture that may only have a few. A colour is four numbers up to 255 here:
// red, green and blue as they look on black, and alpha. So what is hardly visible hardly counts.

/** Four numbers a colour. */
export type Colours = Float32Array

const REFINEMENTS = 6

/** Clear pixels don't count. */
export function choosePalette(pixels: Uint8ClampedArray, size: number): Colours {
  const { colours, weights } = countColours(pixels)
  let palette = splitColours(colours, weights, size)
  for (let pass = 0; pass < REFINEMENTS; pass++) palette = refine(palette, colours, weights)
  return palette
}

/** Gives a function that finds the place of the colour closest to another one. */
export function createColourFinder(palette: Colours) {
  const places = placesOf(palette)
  /** For each cell all places that can be the closest to one of its colours. */
  const candidates: Uint8Array[] = Array(CELLS)

  const findCandidates = (cell: number) => {
    const middle = Float32Array.of(cell >> 15, cell >> 10, cell >> 5, cell).map(
      (value) => (value & 31) * 8 + 4,
    )
    const closest = findClosest(palette, places, middle, 0)
    // From the middle of a cell it is 8 to its corners.
    const farthest = Math.sqrt(distance(palette, closest, middle, 0)) + 16
    return places.filter((place) => distance(palette, place, middle, 0) <= farthest ** 2)
  }

  return (colour: Colours): number => {
    const cell = cellOf(colour[0]!, colour[1]!, colour[2]!, colour[3]!)
    return findClosest(palette, (candidates[cell] ??= findCandidates(cell)), colour, 0)
  }
}

const placesOf = (colours: Colours) =>
  Uint8Array.from({ length: colours.length / 4 }, (_, place) => place)

function findClosest(palette: Colours, places: Uint8Array, colours: Colours, at: number): number {
  let closest = 0
  let least = Infinity
  // Runs for each pixel: an iterator would take longer than all the rest.
  for (let index = 0; index < places.length; index++) {
    const found = distance(palette, places[index]!, colours, at)
    if (found >= least) continue
    least = found
    closest = places[index]!
  }
  return closest
}

/** Between the colours at these places, squared. */
function distance(some: Colours, place: number, others: Colours, at: number): number {
  const red = some[place * 4]! - others[at * 4]!
  const green = some[place * 4 + 1]! - others[at * 4 + 1]!
  const blue = some[place * 4 + 2]! - others[at * 4 + 2]!
  const alpha = some[place * 4 + 3]! - others[at * 4 + 3]!
  return red * red + green * green + blue * blue + alpha * alpha
}

const CELLS = 1 << 20

/** Colours of one cell differ by less than 8 in each of their numbers. */
const cellOf = (red: number, green: number, blue: number, alpha: number) =>
  ((red >> 3) << 15) | ((green >> 3) << 10) | ((blue >> 3) << 5) | (alpha >> 3)

/** The colours of one cell count as one, their mean. */
function countColours(pixels: Uint8ClampedArray): { colours: Colours; weights: Float32Array } {
  const places = new Int32Array(CELLS)
  const sums: number[] = []
  const weights: number[] = []
  for (let pixel = 0; pixel < pixels.length; pixel += 4) {
    const alpha = pixels[pixel + 3]!
    if (alpha === 0) continue
    const red = (pixels[pixel]! * alpha) / 255
    const green = (pixels[pixel + 1]! * alpha) / 255
    const blue = (pixels[pixel + 2]! * alpha) / 255
    const cell = cellOf(red, green, blue, alpha)
    let place = places[cell]! - 1
    if (place < 0) {
      place = weights.push(0) - 1
      places[cell] = place + 1
      sums.push(0, 0, 0, 0)
    }
    weights[place]!++
    sums[place * 4]! += red
    sums[place * 4 + 1]! += green
    sums[place * 4 + 2]! += blue
    sums[place * 4 + 3]! += alpha
  }
  return {
    colours: Float32Array.from(sums, (sum, index) => sum / weights[index >> 2]!),
    weights: Float32Array.from(weights),
  }
}

interface Group {
  members: Int32Array
  mean: number[]
  /** Of red, green, blue and alpha the one that differs most, and how much in all. */
  channel: number
  spread: number
}

/** Splits the group that differs most, again and again: the means of all groups are the palette. */
function splitColours(colours: Colours, weights: Float32Array, size: number): Colours {
  const group = (members: Int32Array): Group => {
    const sums = [0, 0, 0, 0]
    const squares = [0, 0, 0, 0]
    let weight = 0
    for (const member of members) {
      weight += weights[member]!
      for (let channel = 0; channel < 4; channel++) {
        const value = colours[member * 4 + channel]!
        sums[channel]! += value * weights[member]!
        squares[channel]! += value * value * weights[member]!
      }
    }
    const spreads = sums.map((sum, channel) => squares[channel]! - (sum * sum) / weight)
    const spread = members.length > 1 ? Math.max(...spreads) : 0
    return {
      members,
      mean: sums.map((sum) => sum / weight),
      channel: Math.max(0, spreads.indexOf(spread)),
      spread,
    }
  }

  const groups = [group(Int32Array.from(weights, (_, member) => member))]
  while (groups.length < size) {
    const widest = groups.reduce((a, b) => (b.spread > a.spread ? b : a))
    const { members, mean, channel } = widest
    const isLow = (member: number) => colours[member * 4 + channel]! <= mean[channel]!
    const low = members.filter(isLow)
    const high = members.filter((member) => !isLow(member))
    // The colours left in a group differ only by rounding.
    if (!low.length || !high.length) break
    groups.splice(groups.indexOf(widest), 1, group(low), group(high))
  }
  return Float32Array.from(groups.flatMap(({ mean }) => mean))
}

/** Moves each colour of the palette to the middle of those that it stands for. */
function refine(palette: Colours, colours: Colours, weights: Float32Array): Colours {
  const places = placesOf(palette)
  const sums = new Float64Array(palette.length)
  const counts = new Float64Array(places.length)
  weights.forEach((weight, index) => {
    const place = findClosest(palette, places, colours, index)
    counts[place]! += weight
    for (let channel = 0; channel < 4; channel++) {
      sums[place * 4 + channel]! += colours[index * 4 + channel]! * weight
    }
  })
  return palette.map((value, index) => {
    const count = counts[index >> 2]!
    return count ? sums[index]! / count : value
  })
}
