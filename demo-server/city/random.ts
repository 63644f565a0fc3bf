/** A seeded random number generator. The same seed always produces the same sequence. */
export class Random {
  private state: number;

  constructor(seed: number) {
    this.state = seed;
  }

  /** Returns a number from 0 (inclusive) to 1 (exclusive). */
  next() {
    // The mulberry32 algorithm.
    this.state = (this.state + 0x6d2b79f5) | 0;
    let t = Math.imul(this.state ^ (this.state >>> 15), 1 | this.state);
    t = (t + Math.imul(t ^ (t >>> 7), 61 | t)) ^ t;
    return ((t ^ (t >>> 14)) >>> 0) / 4294967296;
  }

  between(min: number, max: number) {
    return min + this.next() * (max - min);
  }

  /** Returns a whole number between `min` and `max`, both inclusive. */
  integer(min: number, max: number) {
    return Math.floor(this.between(min, max + 1));
  }

  /** Returns `true` with the given probability, from 0 to 1. */
  chance(probability: number) {
    return this.next() < probability;
  }

  pick<T>(options: readonly T[]): T {
    return options[Math.floor(this.next() * options.length)];
  }

  /** Returns a string of random digits. */
  digits(count: number) {
    return Array.from({ length: count }, () => this.integer(0, 9)).join('');
  }
}
