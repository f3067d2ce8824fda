import { Component } from '../scene/Component';
import { withValues } from './shapes';

/**
 * Base for component classes that differ only in state fields. State passed to the constructor is used by reference;
 * the default is a copy of the schema.
 */
export function simpleComponent<State extends object>(className: string, schema: State) {
  return class SimpleComponent extends Component<State> {
    static readonly className = className;
    static readonly schema = schema;

    constructor(state: State = { ...schema }) {
      super(state);
    }

    /** Takes the field values in schema order. Omitted fields get their defaults. */
    static create<C>(this: new (state: State) => C, ...values: Array<State[keyof State] | undefined>): C {
      return new this(withValues(schema, values));
    }
  };
}
