import { Component } from '../scene/Component';
import { withValues } from './shapes';

/**
 * The base of component classes that differ only in the fields of their state. A record given to the constructor is
 * the state as it is; without one the state is a copy of the schema.
 */
export function simpleComponent<State extends object>(className: string, schema: State) {
  return class SimpleComponent extends Component<State> {
    static readonly className = className;
    static readonly schema = schema;

    constructor(state: State = { ...schema }) {
      super(state);
    }

    /** Takes the fields in the order of the schema. What is left out has its default. */
    static create<C>(this: new (state: State) => C, ...values: Array<State[keyof State] | undefined>): C {
      return new this(withValues(schema, values));
    }
  };
}
