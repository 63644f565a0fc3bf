// Draws the pictures under public/assets. Run it after a change here or to the vehicle outlines: npx node tools/draw-pictures.ts
import { mkdirSync, writeFileSync } from 'node:fs';
import { registerHooks } from 'node:module';
import { dirname, join } from 'node:path';

// The app's code imports its own files without the extension, which Node.js requires.
registerHooks({
  resolve(specifier, context, nextResolve) {
    const lacksExtension = specifier.startsWith('.') && !specifier.endsWith('.ts');
    return nextResolve(lacksExtension ? `${specifier}.ts` : specifier, context);
  },
});
const { statusColor, vehicleDrawing, vehicleModel, vehicleStatuses } =
  await import('../src/app/services/live/vehicle-outlines.ts');

const assets = join(import.meta.dirname, '../public/assets');

function write(name: string, drawing: string) {
  const file = join(assets, `${name}.svg`);
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, `${drawing}\n`);
}

const svg = (width: number, height: number, content: string, box = `0 0 ${width} ${height}`) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="${box}">${content}</svg>`;

for (const [kind, outline] of Object.entries(vehicleModel))
  for (const status of vehicleStatuses)
    write(`vtsicon/${kind}/${status}`, vehicleDrawing(statusColor[status], outline));

// Markers stand on the middle of their lower edge.
const pin = (colour: string, width: number) => {
  const shape = 'M12 31C12 31 2 19.5 2 11.5a10 10 0 0 1 20 0C22 19.5 12 31 12 31Z';
  const parts = `<path d="${shape}" fill="${colour}" stroke="#fff" stroke-width="2"/><circle cx="12" cy="11.5" r="3.6" fill="#fff"/>`;
  return svg(width, (width * 4) / 3, parts, '0 0 24 32');
};
const flag = (colour: string, emblem: string) =>
  svg(
    48,
    40,
    `<path d="M24 3H43L38 11L43 19H24Z" fill="${colour}" stroke="#fff" stroke-width="1.5"/>${emblem}` +
      '<path d="M24 2V36" stroke="#fff" stroke-width="6" stroke-linecap="round"/>' +
      '<path d="M24 2V36" stroke="#2b3442" stroke-width="3" stroke-linecap="round"/><circle cx="24" cy="37" r="3" fill="#2b3442"/>',
  );
write('vtstrackhisIcon/Idle', pin(statusColor['Idle'], 30));
write('vtstrackhisIcon/startFlag', flag('#1eb15d', '<path d="M29 7L35 11L29 15Z" fill="#fff"/>'));
write('vtstrackhisIcon/endFlag', flag('#d8342b', '<path d="M29 8H35V14H29Z" fill="#fff"/>'));
write('trackHistoryIcons/oldred', pin(statusColor['Stop'], 18));
write('trackHistoryIcons/oldblue', pin(statusColor['Idle'], 18));
write('trackHistoryIcons/oldorange', pin(statusColor['Overspeed'], 18));
write('trackHistoryIcons/oldgreen', pin(statusColor['Running'], 18));

const line = (colour: string, d: string) =>
  `<path d="${d}" fill="none" stroke="${colour}" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"/>`;

/** What a device reports about itself and its inputs: plain while nothing is known, and on or off. */
const states = {
  gps: 'M12 2V5M12 19V22M2 12H5M19 12H22M12 5A7 7 0 1 0 12 19A7 7 0 1 0 12 5M12 11A1 1 0 1 0 12 13A1 1 0 1 0 12 11',
  gsm: 'M4 20V17M9.3 20V13M14.6 20V9M20 20V4',
  battery: 'M3 7H18V17H3ZM21.5 10.5V13.5M7 10.5V13.5M10.5 10.5V13.5M14 10.5V13.5',
  powerSupplyVoltage: 'M8 2V7M16 2V7M5 7H19V11A7 7 0 0 1 5 11ZM12 18V22',
  ignition: 'M8 11.5A4.5 4.5 0 1 0 8 20.5A4.5 4.5 0 1 0 8 11.5M11.2 12.8L21 3M17 7L20 10',
  acSensor: 'M12 2V22M3.3 7L20.7 17M3.3 17L20.7 7M9.5 3.5L12 6L14.5 3.5M9.5 20.5L12 18L14.5 20.5',
  doorSensor: 'M5 21V10L11 3H19V21ZM5 11H19M14.5 15H16',
  seatBelt: 'M12 2A2.5 2.5 0 1 0 12 7A2.5 2.5 0 1 0 12 2M5 21V15A5 5 0 0 1 10 10H14A5 5 0 0 1 19 15V21M15 10.5L6 21',
};
for (const [name, drawing] of Object.entries(states)) {
  write(`vtstrackhisIcon/${name}`, svg(24, 24, line('#8b95a5', drawing)));
  write(`vtstrackhisIcon/${name}On`, svg(24, 24, line('#178a49', drawing)));
  const slash = '<path d="M3 3L21 21" stroke="#fff" stroke-width="5"/>' + line('#d8342b', 'M3 3L21 21');
  write(`vtstrackhisIcon/${name}Off`, svg(24, 24, line('#5b6675', drawing) + slash));
}

const clock = 'M12 3A9 9 0 1 0 12 21A9 9 0 1 0 12 3M12 7V12L15.5 14';
write('open', svg(24, 24, line('#178a49', clock)));
write('close', svg(24, 24, line('#d8342b', clock)));
write('notava', svg(24, 24, line('#8b95a5', 'M12 3A9 9 0 1 0 12 21A9 9 0 1 0 12 3M8.5 12H15.5')));

const grey = '#5b6675';
const car = 'M3 16V12L5.5 6H18.5L21 12V18H3V16M3 12H21M6.5 15H7M17 15H17.5M6 18V20M18 18V20';
const person = (x: number) => `M${x} 4A3.5 3.5 0 1 0 ${x} 11A3.5 3.5 0 1 0 ${x} 4M${x - 6} 20A6 6 0 0 1 ${x + 6} 20`;
write('executive_summary_icon/vehicle', svg(24, 24, line(grey, car)));
write('executive_summary_icon/operator', svg(24, 24, line(grey, person(12))));
write(
  'executive_summary_icon/group',
  svg(24, 24, line(grey, person(9) + 'M16 4.5A3.5 3.5 0 0 1 16 10.5M18 14.5A6 6 0 0 1 21.5 20')),
);

/** The product's mark, a heading inside a map pin. */
const mark = (colour: string, more = '') =>
  svg(
    160,
    160,
    `<path d="M24 46C24 46 6 31 6 18.5A18 18 0 0 1 42 18.5C42 31 24 46 24 46Z" fill="${colour}"/>` +
      `<path d="M24 7L33.5 28L24 23.5L14.5 28Z" fill="#fff"/>${more}`,
    '0 0 48 48',
  );
write('logo', mark('#22324a'));
write(
  'loginLogo/demo-logo',
  mark(
    '#22324a',
    '<circle cx="38" cy="38" r="8" fill="#f2a516" stroke="#fff" stroke-width="2"/><path d="M36 34.5L41.5 38L36 41.5Z" fill="#fff"/>',
  ),
);
