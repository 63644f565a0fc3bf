// Creates the SVG files in public/assets. Run it after changing this file or vehicle-outlines.ts:
//   npx node tools/draw-pictures.ts
import { mkdirSync, writeFileSync } from 'node:fs';
import { registerHooks } from 'node:module';
import { dirname, join } from 'node:path';

// The app's imports leave out the file extension, but Node.js requires it.
registerHooks({
  resolve(specifier, context, nextResolve) {
    const lacksExtension = specifier.startsWith('.') && !specifier.endsWith('.ts');
    return nextResolve(lacksExtension ? `${specifier}.ts` : specifier, context);
  },
});
const { statusColor, buildVehicleSvg, vehicleModel, vehicleStatuses } =
  await import('../src/app/services/live/vehicle-outlines.ts');

const assetsFolder = join(import.meta.dirname, '../public/assets');

function writePicture(name: string, svg: string) {
  const file = join(assetsFolder, `${name}.svg`);
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, `${svg}\n`);
}

const buildSvg = (width: number, height: number, content: string, viewBox = `0 0 ${width} ${height}`) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="${viewBox}">${content}</svg>`;

for (const [kind, outline] of Object.entries(vehicleModel))
  for (const status of vehicleStatuses)
    writePicture(`vtsicon/${kind}/${status}`, buildVehicleSvg(statusColor[status], outline));

// The map anchors pictures at the middle of their bottom edge, so that's where the tip of a pin has to be.
const drawPin = (colour: string, width: number) => {
  const outline = 'M12 31C12 31 2 19.5 2 11.5a10 10 0 0 1 20 0C22 19.5 12 31 12 31Z';
  const content = `<path d="${outline}" fill="${colour}" stroke="#fff" stroke-width="2"/><circle cx="12" cy="11.5" r="3.6" fill="#fff"/>`;
  return buildSvg(width, (width * 4) / 3, content, '0 0 24 32');
};
const drawFlag = (colour: string, emblem: string) =>
  buildSvg(
    48,
    40,
    `<path d="M24 3H43L38 11L43 19H24Z" fill="${colour}" stroke="#fff" stroke-width="1.5"/>${emblem}` +
      '<path d="M24 2V36" stroke="#fff" stroke-width="6" stroke-linecap="round"/>' +
      '<path d="M24 2V36" stroke="#2b3442" stroke-width="3" stroke-linecap="round"/><circle cx="24" cy="37" r="3" fill="#2b3442"/>',
  );
writePicture('vtstrackhisIcon/Idle', drawPin(statusColor['Idle'], 30));
writePicture('vtstrackhisIcon/startFlag', drawFlag('#1eb15d', '<path d="M29 7L35 11L29 15Z" fill="#fff"/>'));
writePicture('vtstrackhisIcon/endFlag', drawFlag('#d8342b', '<path d="M29 8H35V14H29Z" fill="#fff"/>'));
writePicture('trackHistoryIcons/oldred', drawPin(statusColor['Stop'], 18));
writePicture('trackHistoryIcons/oldblue', drawPin(statusColor['Idle'], 18));
writePicture('trackHistoryIcons/oldorange', drawPin(statusColor['Overspeed'], 18));
writePicture('trackHistoryIcons/oldgreen', drawPin(statusColor['Running'], 18));

const drawLine = (colour: string, path: string) =>
  `<path d="${path}" fill="none" stroke="${colour}" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"/>`;

/** Icons for the state of a device and its inputs. Each comes in three versions: "unknown", "on" and "off". */
const stateIcons = {
  gps: 'M12 2V5M12 19V22M2 12H5M19 12H22M12 5A7 7 0 1 0 12 19A7 7 0 1 0 12 5M12 11A1 1 0 1 0 12 13A1 1 0 1 0 12 11',
  gsm: 'M4 20V17M9.3 20V13M14.6 20V9M20 20V4',
  battery: 'M3 7H18V17H3ZM21.5 10.5V13.5M7 10.5V13.5M10.5 10.5V13.5M14 10.5V13.5',
  powerSupplyVoltage: 'M8 2V7M16 2V7M5 7H19V11A7 7 0 0 1 5 11ZM12 18V22',
  ignition: 'M8 11.5A4.5 4.5 0 1 0 8 20.5A4.5 4.5 0 1 0 8 11.5M11.2 12.8L21 3M17 7L20 10',
  acSensor: 'M12 2V22M3.3 7L20.7 17M3.3 17L20.7 7M9.5 3.5L12 6L14.5 3.5M9.5 20.5L12 18L14.5 20.5',
  doorSensor: 'M5 21V10L11 3H19V21ZM5 11H19M14.5 15H16',
  seatBelt: 'M12 2A2.5 2.5 0 1 0 12 7A2.5 2.5 0 1 0 12 2M5 21V15A5 5 0 0 1 10 10H14A5 5 0 0 1 19 15V21M15 10.5L6 21',
};
for (const [name, path] of Object.entries(stateIcons)) {
  writePicture(`vtstrackhisIcon/${name}`, buildSvg(24, 24, drawLine('#8b95a5', path)));
  writePicture(`vtstrackhisIcon/${name}On`, buildSvg(24, 24, drawLine('#178a49', path)));
  const slash = '<path d="M3 3L21 21" stroke="#fff" stroke-width="5"/>' + drawLine('#d8342b', 'M3 3L21 21');
  writePicture(`vtstrackhisIcon/${name}Off`, buildSvg(24, 24, drawLine('#5b6675', path) + slash));
}

const clockPath = 'M12 3A9 9 0 1 0 12 21A9 9 0 1 0 12 3M12 7V12L15.5 14';
writePicture('open', buildSvg(24, 24, drawLine('#178a49', clockPath)));
writePicture('close', buildSvg(24, 24, drawLine('#d8342b', clockPath)));
writePicture('notava', buildSvg(24, 24, drawLine('#8b95a5', 'M12 3A9 9 0 1 0 12 21A9 9 0 1 0 12 3M8.5 12H15.5')));

const grey = '#5b6675';
const carPath = 'M3 16V12L5.5 6H18.5L21 12V18H3V16M3 12H21M6.5 15H7M17 15H17.5M6 18V20M18 18V20';
const personAt = (x: number) => `M${x} 4A3.5 3.5 0 1 0 ${x} 11A3.5 3.5 0 1 0 ${x} 4M${x - 6} 20A6 6 0 0 1 ${x + 6} 20`;
writePicture('executive_summary_icon/vehicle', buildSvg(24, 24, drawLine(grey, carPath)));
writePicture('executive_summary_icon/operator', buildSvg(24, 24, drawLine(grey, personAt(12))));
writePicture(
  'executive_summary_icon/group',
  buildSvg(24, 24, drawLine(grey, personAt(9) + 'M16 4.5A3.5 3.5 0 0 1 16 10.5M18 14.5A6 6 0 0 1 21.5 20')),
);

/** Draws the product's logo, an arrow inside a map pin. */
const drawLogo = (colour: string, decoration = '') =>
  buildSvg(
    160,
    160,
    `<path d="M24 46C24 46 6 31 6 18.5A18 18 0 0 1 42 18.5C42 31 24 46 24 46Z" fill="${colour}"/>` +
      `<path d="M24 7L33.5 28L24 23.5L14.5 28Z" fill="#fff"/>${decoration}`,
    '0 0 48 48',
  );
writePicture('logo', drawLogo('#22324a'));
writePicture(
  'loginLogo/demo-logo',
  drawLogo(
    '#22324a',
    '<circle cx="38" cy="38" r="8" fill="#f2a516" stroke="#fff" stroke-width="2"/><path d="M36 34.5L41.5 38L36 41.5Z" fill="#fff"/>',
  ),
);
