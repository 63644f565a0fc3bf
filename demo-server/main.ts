import { parseArgs } from 'node:util';
import { startServer } from './server.ts';

const { quiet } = parseArgs({ options: { quiet: { type: 'boolean' } } }).values;

const { address, world } = await startServer({
  port: Number(process.env['PORT'] ?? 4300),
  isClockRunning: true,
  log: quiet ? () => undefined : console.warn,
});

if (!quiet) {
  const appAddress = process.env['APP_ADDRESS'] ?? address;
  const [parentsAddress, phonesAddress] = ['parents', 'phones'].map(name => appAddress.replace('//', `//${name}.`));
  console.log(`
Log in with the password fleet-demo:

  Fleet owners   user u1, company acme, or user globex, company globex
  School office  user lotus, company lotus
  Hauliers       user haulage, company haulage, or user ghatroad, company ghatroad

Choose "Dealer login" for these, with the password dealer-demo:

  Dealers        user north or brenk-sa
  Back office    user qenta-sa

Three pages ask for another password (the back office can open them all):

  Card status         card-demo
  Firmware upload     firmware-demo
  Provider purchases  sr-demo

Some pages ask for the IMEI of a device, such as ${world().vehicles[0].record.imeiNo}.

Parents and phone users have their own editions:

  Parents        9000000001                at ${parentsAddress}
  Phone users    9000000011 or 9000000012  at ${phonesAddress}

Login codes and other text messages: ${address}/sms
Open the app at ${appAddress}
`);
}
