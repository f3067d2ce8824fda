import { OxlError } from '../errors/OxlError';
import { registryInstance } from '../scene/serializer/SerializerRegistry';

/** A closed interval from `low` to `high`. */
export class Range {
  static readonly className = 'Range';

  constructor(
    private from: number,
    private to: number,
  ) {
    this.check();
  }

  low(): number {
    return this.from;
  }

  high(): number {
    return this.to;
  }

  average(): number {
    return (this.from + this.to) / 2;
  }

  length(): number {
    return this.to - this.from;
  }

  clamp(value: number): number {
    return Math.min(Math.max(value, this.from), this.to);
  }

  contains(value: number): boolean {
    return this.from <= value && value <= this.to;
  }

  containsRange(other: Range): boolean {
    return this.contains(other.from) && this.contains(other.to);
  }

  overlaps(other: Range): boolean {
    return this.from <= other.to && other.from <= this.to;
  }

  equals(other: Range): boolean {
    return this.from === other.from && this.to === other.to;
  }

  set(low: number, high: number): void {
    this.from = low;
    this.to = high;
    this.check();
  }

  setLow(low: number): void {
    this.set(low, this.to);
  }

  setHigh(high: number): void {
    this.set(this.from, high);
  }

  copy(other: Range): this {
    this.from = other.from;
    this.to = other.to;
    return this;
  }

  clone(): Range {
    return new Range(this.from, this.to);
  }

  private check(): void {
    if (this.from > this.to) throw new OxlError('[Range] assertion failed, range low > high');
  }
}

registryInstance.register(
  Range,
  (serializer, range) => {
    serializer.serializeNumber('l', range.low());
    serializer.serializeNumber('h', range.high());
  },
  (deserializer) => new Range(deserializer.deserializeNumber('l'), deserializer.deserializeNumber('h')),
);
