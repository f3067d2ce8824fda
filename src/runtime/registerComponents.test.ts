import { expect, test } from 'vitest';
import {
  Component,
  type ComponentClass,
  JsonDeserializer,
  JsonSerializer,
  registerComponents,
  registryInstance,
} from './index';

class CoinComponent extends Component<{ value: number }> {
  static readonly className = 'CoinComponent';
}

test("an extension's component class can be serialized and deserialized", () => {
  registerComponents([CoinComponent]);
  const serializer = new JsonSerializer();
  serializer.serializeAny('_', new CoinComponent({ value: 3 }));
  const deserializer = new JsonDeserializer();
  deserializer.decode(serializer.encode());
  expect(deserializer.deserializeAny('_')).toEqual(new CoinComponent({ value: 3 }));
  const known: ComponentClass = registryInstance.getClassByName('MaterialComponent') as ComponentClass;
  registerComponents([known]);
  expect(registryInstance.getClassByName('MaterialComponent')).toBe(known);
});
