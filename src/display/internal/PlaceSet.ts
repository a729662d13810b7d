/** Places that one number holds. Engines store such numbers in the object itself. */
const FIRST = 30;
const ALL = (1 << FIRST) - 1;
const NONE = new Int32Array(0);

/** A set of places in a list, which is walked without looking at the places that are not in it. */
export class PlaceSet {
  /** A bit for each of the first places. Most lists need no more. */
  private first: int = 0;
  private others = NONE;

  /** Puts in all places of a list of this length. */
  fill(length: int): void {
    this.first = ALL;
    if (length <= FIRST) return;
    const words = (length - FIRST + 31) >> 5;
    // Some room, as lists grow by one most of the time.
    if (words > this.others.length) this.others = new Int32Array(2 * words);
    this.others.fill(-1, 0, words);
  }

  add(place: int): void {
    if (place < FIRST) this.first |= 1 << place;
    else this.others[(place - FIRST) >> 5]! |= 1 << (place - FIRST);
  }

  delete(place: int): void {
    if (place < FIRST) this.first &= ~(1 << place);
    else this.others[(place - FIRST) >> 5]! &= ~(1 << (place - FIRST));
  }

  /** The first place from `start` on, or else `end`. */
  next(start: int, end: int): int {
    if (start < FIRST) {
      const bits = this.first & (-1 << start);
      if (bits !== 0) return Math.min(lowest(bits), end);
      start = FIRST;
    }
    if (start >= end) return end;
    let word = (start - FIRST) >> 5;
    let bits = this.others[word]! & (-1 << (start - FIRST));
    while (bits === 0) {
      if (++word * 32 + FIRST >= end) return end;
      bits = this.others[word]!;
    }
    return Math.min(word * 32 + FIRST + lowest(bits), end);
  }

  /** The last place before `end`, or -1. */
  previous(end: int): int {
    if (end > FIRST) {
      let word = (end - FIRST - 1) >> 5;
      let bits = this.others[word]! & (-1 >>> (FIRST - end));
      while (bits === 0 && word > 0) bits = this.others[--word]!;
      if (bits !== 0) return word * 32 + FIRST + highest(bits);
      end = FIRST;
    }
    return highest(this.first & ((1 << end) - 1));
  }
}

const lowest = (bits: int): int => 31 - Math.clz32(bits & -bits);
/** -1 for no bit. */
const highest = (bits: int): int => 31 - Math.clz32(bits);
