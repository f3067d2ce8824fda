import { useState } from 'react';
import { type VendorCall, vendorCalls } from '#/platform/vendors/vendorCalls';
import { inspect } from '#/runtime/logging/inspect';
import { formatTime } from './formatTime';
import { TextPage } from './TextPage';

function formatCall({ timestamp, service, operation, details }: VendorCall): string {
  const formatted = details.filter((detail) => detail !== undefined).map(inspect);
  return [`[${formatTime(timestamp)}]: ${service}: ${operation}`, ...formatted].join(' ');
}

/** Lists the calls made to the vendor stubs. */
export function ServicesPage() {
  const [text] = useState(() => vendorCalls.recent().map(formatCall).join('\n\n'));
  return <TextPage text={text || 'No outside service has been called yet.'} atEnd />;
}
