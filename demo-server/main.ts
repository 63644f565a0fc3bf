import { parseArgs } from 'node:util';
import { startServer } from './server.ts';

const { quiet } = parseArgs({ options: { quiet: { type: 'boolean' } } }).values;

const { address } = await startServer({
  port: Number(process.env['PORT'] ?? 4300),
  isClockRunning: true,
  log: quiet ? () => undefined : console.warn,
});

if (!quiet) {
  const curl = `curl ${address}/demo/settings -d`;
  console.log(`
  Fleet users   user u1, company acme, or user globex, company globex; password fleet-demo
  School        user lotus, company lotus, password fleet-demo
  Hauliers      user haulage, company haulage, or user ghatroad, company ghatroad; password fleet-demo
  Dealers       user north or brenk-sa, password dealer-demo
  Back office   user qenta-sa, password dealer-demo

Three pages ask for passwords of their own. The back office has all three:

  Card status         card-demo
  Firmware upload     firmware-demo
  Provider purchases  sr-demo

Parents and phones have editions of their own. Change to one, log out, then load the page again:

  Parents       9000000001                ${curl} '[{"app":{"appName":"ParentApp"}}]'
  Phone logins  9000000011 or 9000000012  ${curl} '[{"app":{"appName":"Tesqal"}}]'
  Back again                              ${curl} '[{}]'

Sent SMS are at ${address}/sms
Open the app at ${process.env['APP_ADDRESS'] ?? address}
`);
}
