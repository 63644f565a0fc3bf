import { parseArgs } from 'node:util';
import { startServer } from './server.ts';

const { quiet } = parseArgs({ options: { quiet: { type: 'boolean' } } }).values;

const { address } = await startServer({
  port: Number(process.env['PORT'] ?? 4300),
  moving: true,
  log: quiet ? () => undefined : console.warn,
});

if (!quiet) {
  console.log(`
The demo server runs at ${address}

  Fleet users   company acme or globex, user u1, password fleet-demo
  School        company lotus, user lotus, password fleet-demo
  Hauliers      company haulage or ghatroad, user u1, password fleet-demo
  Dealers       north, qenta-sa or brenk-sa, password dealer-demo
  Parents       9000000001
  Phone logins  9000000011, 9000000012
  Sent SMS      ${address}/sms
`);
}
