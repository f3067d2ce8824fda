/** A duration or timestamp, stored in milliseconds. */
export class Time {
  private constructor(private readonly ms: number) {}

  static Milliseconds(value: number): Time {
    return new Time(value);
  }

  static Microseconds(value: number): Time {
    return new Time(value / 1000);
  }

  static Seconds(value: number): Time {
    return new Time(value * 1000);
  }

  static Minutes(value: number): Time {
    return new Time(value * 60_000);
  }

  static now(): Time {
    return new Time(Date.now());
  }

  static since(start: Time): Time {
    return Time.now().minus(start);
  }

  seconds(): number {
    return this.ms * 0.001;
  }

  milliseconds(): number {
    return this.ms;
  }

  microseconds(): number {
    return this.ms * 1000;
  }

  plus(other: Time): Time {
    return new Time(this.ms + other.ms);
  }

  minus(other: Time): Time {
    return new Time(this.ms - other.ms);
  }

  multiply(factor: number): Time {
    return new Time(this.ms * factor);
  }

  gte(other: Time): boolean {
    return this.ms >= other.ms;
  }

  lte(other: Time): boolean {
    return this.ms <= other.ms;
  }

  toString(): string {
    return `${this.ms}ms`;
  }
}
