export type FlagValue = boolean | number | string;

/** Widens a literal default to its primitive type, e.g. `false` to `boolean`. */
type Widened<T> = T extends boolean ? boolean : T extends number ? number : string;

/** A flag's type is the type of its default. */
export interface Flag<T extends FlagValue = FlagValue> {
  defaultValue: T;
}

export const makeFlag = <const T extends FlagValue>(defaultValue: T): Flag<Widened<T>> => ({
  defaultValue: defaultValue as unknown as Widened<T>,
});

export type FlagSet = Readonly<Record<string, Flag>>;

/** Maps flag names to their current values. */
export type ValuesOf<Set extends FlagSet> = {
  readonly [Name in keyof Set]: Set[Name] extends Flag<infer T> ? T : never;
};
