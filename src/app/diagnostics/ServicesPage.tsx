import { useState } from 'react';
import { type VendorCall, vendorCalls } from '#/platform/vendors/vendorCalls';
import { inspect } from '#/runtime/logging/inspect';
import { TextPage } from './TextPage';
import { timeOf } from './timeOf';

function line({ timestamp, service, operation, details }: VendorCall): string {
  const told = details.filter((detail) => detail !== undefined).map(inspect);
  return [`[${timeOf(timestamp)}]: ${service}: ${operation}`, ...told].join(' ');
}

/** Lists the calls made to the vendor stubs. */
export function ServicesPage() {
  const [text] = useState(() => vendorCalls.recent().map(line).join('\n\n'));
  return <TextPage text={text || 'No outside service has been called yet.'} atEnd />;
}
