import { normalizeName } from '../normalize-name';

/** Returns the SVG path data for a rectangle whose corners are rounded to radius `r`. */
const box = (x: number, y: number, w: number, h: number, r = 0) => {
  const corner = (dx: number, dy: number) => `a${r} ${r} 0 0 1 ${dx} ${dy}`;
  const topAndRight = `M${x + r} ${y}h${w - 2 * r}${corner(r, r)}v${h - 2 * r}${corner(-r, r)}`;
  return `${topAndRight}h${2 * r - w}${corner(-r, -r)}v${2 * r - h}${corner(r, -r)}z`;
};
/** Like `box`, but drawn anticlockwise, so it cuts a hole in the shape it overlaps. */
const hole = (x: number, y: number, w: number, h: number, r = 0) => {
  const corner = (dx: number, dy: number) => `a${r} ${r} 0 0 0 ${dx} ${dy}`;
  const left = `M${x + r} ${y}${corner(-r, r)}v${h - 2 * r}${corner(r, r)}`;
  return `${left}h${w - 2 * r}${corner(r, -r)}v${2 * r - h}${corner(-r, -r)}z`;
};
const disc = (x: number, y: number, r: number) => box(x - r, y - r, 2 * r, 2 * r, r);
const roundHole = (x: number, y: number, r: number) => hole(x - r, y - r, 2 * r, 2 * r, r);
/** Returns a rectangle and its mirror image on the other side of the vehicle. */
const pair = (x: number, y: number, w: number, h: number, r = 0) => box(x, y, w, h, r) + box(846 - x - w, y, w, h, r);

const mirrors = (y: number) => pair(150, y, 70, 50, 16);
const car =
  'M423 24C550 24 614 66 624 160L640 330V720C640 800 570 822 423 822S206 800 206 720V330L222 160C232 66 296 24 423 24Z' +
  mirrors(290) +
  'M250 270l36 96h274l36 -96c-70 -36 -276 -36 -346 0z';
const cab =
  'M300 24h246c44 0 62 18 66 56l14 160h-406l14 -160c4 -38 22 -56 66 -56z' + mirrors(120) + hole(272, 92, 302, 70, 18);
const bed = (y: number, h: number) => box(206, y, 434, h, 20);
const tyres = (x: number, front: number, rear: number, h = 190) =>
  pair(x, front, 100, h, 30) + pair(x, rear, 100, h, 30);
const engine = box(83, 170, 680, 540, 60) + pair(200, 710, 90, 70);
const generator = engine + 'M480 226L270 476H396L364 656L576 400H446Z';

/**
 * SVG path data for each kind of vehicle, drawn on a square of 846.66 units. Vehicles are seen from above and face up.
 * Equipment such as generators is drawn upright.
 */
export const vehicleModel: Record<string, string> = {
  CAR: car + 'M286 640l-34 70c70 34 272 34 342 0l-34 -70z',
  'DOUBLE CABIN': car + hole(262, 500, 322, 40, 12) + [262, 388, 514].map(x => hole(x, 590, 70, 170, 12)).join(''),
  DABBAB:
    'M423 90C590 90 640 110 640 200V770H206V200C206 110 256 90 423 90Z' +
    mirrors(210) +
    hole(256, 180, 334, 90, 24) +
    [360, 460, 560, 660].map(y => hole(262, y, 322, 40, 12)).join(''),
  BIKE:
    box(358, 16, 130, 240, 65) +
    'M110 196C220 160 300 170 423 170S626 160 736 196L748 280C660 250 590 256 546 266L566 400L520 480L534 640H312L326 480L280 400L300 266C256 256 186 250 98 280Z' +
    box(358, 600, 130, 230, 65) +
    roundHole(423, 350, 54),
  AUTO:
    box(368, 20, 110, 200, 50) +
    'M423 120C540 120 580 180 600 260L680 420V740C680 786 656 810 610 810H236C190 810 166 786 166 740V420L246 260C266 180 306 120 423 120Z' +
    'M316 240L256 366H590L530 240C490 214 356 214 316 240Z' +
    hole(236, 690, 374, 54, 20),
  BUS:
    box(213, 16, 420, 814, 60) +
    mirrors(70) +
    hole(256, 66, 334, 84, 24) +
    hole(303, 240, 240, 130, 16) +
    hole(303, 480, 240, 130, 16) +
    hole(273, 740, 300, 40, 16),
  TRUCK: cab + bed(270, 556) + [280, 400, 520].map(x => hole(x, 330, 46, 436)).join(''),
  'SMALL TRUCK': cab + bed(270, 390) + [330, 440, 550].map(y => hole(280, y, 286, 50, 12)).join(''),
  TANKER: cab + box(206, 270, 434, 556, 150) + [400, 548, 696].map(y => roundHole(423, y, 46)).join(''),
  DUMPER: cab + bed(270, 556) + 'M276 320L340 720H506L570 320Z' + box(388, 320, 70, 400),
  'HOOK LIFT':
    cab + bed(270, 130) + pair(206, 380, 110, 446, 20) + box(206, 700, 434, 126, 20) + 'M383 640V440H540V520H463V640Z',
  COMPACTOR:
    cab +
    bed(270, 360) +
    'M236 650H610L570 826H276Z' +
    hole(270, 340, 306, 50, 10) +
    hole(270, 450, 306, 50, 10) +
    hole(340, 700, 166, 60, 10),
  CRANE:
    box(206, 330, 434, 496, 40) +
    tyres(106, 380, 620, 150) +
    roundHole(423, 600, 150) +
    'M383 20H463L493 700H353Z' +
    disc(423, 600, 90),
  LOADER:
    'M120 20H726V170H580V300H470V170H376V300H266V170H120Z' +
    tyres(126, 300, 600) +
    box(246, 290, 354, 536, 40) +
    hole(306, 480, 234, 150, 20),
  BOBCAT:
    box(140, 30, 566, 120, 10) +
    pair(190, 130, 80, 400) +
    box(246, 250, 354, 540, 40) +
    tyres(126, 270, 560) +
    hole(306, 330, 234, 180, 20),
  FORKLIFTS:
    pair(290, 16, 70, 330) +
    box(226, 300, 394, 60) +
    box(226, 380, 394, 446, 90) +
    tyres(150, 400, 630, 150) +
    hole(306, 460, 234, 170, 16),
  'STREET SWEEPER':
    cab +
    box(206, 270, 434, 556, 90) +
    disc(130, 400, 110) +
    disc(716, 400, 110) +
    roundHole(130, 400, 44) +
    roundHole(716, 400, 44) +
    hole(290, 640, 266, 90, 30),
  'TOWED STREET SWEEPER':
    'M383 20H463V190L640 330V600H206V330L383 190Z' +
    roundHole(423, 420, 90) +
    box(63, 640, 720, 180, 60) +
    hole(150, 700, 546, 60, 30),
  REFRIGERATOR:
    box(186, 30, 474, 786, 60) + hole(186, 300, 474, 36) + hole(260, 130, 50, 120, 20) + hole(260, 390, 50, 200, 20),
  GENERATOR: generator,
  'DEEPSEA GENERATOR': generator,
  '32KW CEM7 GENERATORS': generator,
  BATTERY:
    pair(160, 140, 150, 110, 20) +
    box(83, 220, 680, 500, 60) +
    hole(160, 440, 180, 64) +
    'M560 350V440H470V504H560V594H624V504H714V440H624V350Z',
  COMPRESSORS:
    box(63, 300, 720, 320, 160) +
    pair(160, 580, 100, 160, 20) +
    box(250, 130, 346, 140, 30) +
    box(370, 250, 106, 80) +
    roundHole(240, 460, 70) +
    hole(400, 430, 260, 60, 30),
  'WELDING MACHINES':
    engine +
    roundHole(250, 330, 70) +
    roundHole(250, 560, 70) +
    'M560 250L530 400L400 440L530 480L560 630L590 480L720 440L590 400Z',
  'LIGHT TOWERS':
    box(373, 100, 100, 600) + pair(60, 60, 300, 140, 20) + pair(60, 240, 300, 140, 20) + box(186, 640, 474, 170, 30),
};

/** Colours for vehicle statuses and some alerts, shared by cards, charts and maps. */
export const statusColor: Record<string, string> = {
  Idle: '#1f5baa',
  Running: '#1eb15d',
  Stop: '#FF0000',
  Yet_to_transmit: '#7d410f',
  'No Transmission': '#000000',
  Online: '#00E1BC',
  Overspeed: '#f28918',
  DoorOpen: '#FF851B',
  HighTemp: '#FF0000',
  PowerFail: '#412525',
  Geofence: '#1f5baa',
  Good: '#1eb15d',
  Towed: '#c200b8',
};

/** Every kind of vehicle has an image file for each of these statuses. */
export const vehicleStatuses = [
  'Running',
  'Idle',
  'Stop',
  'Overspeed',
  'No Transmission',
  'Yet_to_transmit',
  'Online',
  'Towed',
];

/** Builds a vehicle's icon as an SVG document of 32 × 32 pixels. `outline` is the path data from `vehicleModel`. */
export function buildVehicleSvg(colour: string | undefined, outline: string) {
  const size = 'width="8.4666mm" height="8.4666mm" version="1.1" viewBox="0 0 846.66 846.66"';
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" xml:space="preserve" ${size} xmlns:xlink="http://www.w3.org/1999/xlink">` +
    `<path class="fil0" d="${outline}" fill="${colour ?? ''}"/></svg>`
  );
}

const icons = new Map<string, string>();

/** Returns a vehicle's map icon as a data URL. Icons are cached by colour and outline. */
export function getLiveTrackIcon(colour: string | undefined, outline = vehicleModel['CAR']) {
  const key = `${colour} ${outline}`;
  let icon = icons.get(key);
  if (!icon) {
    icon = `data:image/svg+xml;charset=utf-8,${encodeURIComponent(buildVehicleSvg(colour, outline))}`;
    icons.set(key, icon);
  }
  return icon;
}

const escapeXml = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;');

/**
 * Builds the selected vehicle's map icon as a data URL: the vehicle and its plate number, side by side in a dark frame.
 */
export function buildSelectedVehicleIcon(colour: string | undefined, outline: string, plateNo: string) {
  const font = '600 12px sans-serif';
  const context = new OffscreenCanvas(1, 1).getContext('2d')!;
  context.font = font;
  const textWidth = Math.ceil(context.measureText(plateNo).width) + 12;
  const frameColour = '#1f2733';
  // The map centres this picture horizontally on the vehicle's position, so the vehicle has to be in the middle. The
  // plate number is on its right, and the same amount of space stays empty on its left.
  const vehicleCentre = textWidth + 20;
  const picture =
    `<svg xmlns="http://www.w3.org/2000/svg" width="${2 * vehicleCentre}" height="38">` +
    `<g transform="translate(${vehicleCentre - 18} 1)">` +
    `<rect width="${textWidth + 36}" height="36" rx="8" fill="${frameColour}"/>` +
    `<rect x="2" y="2" width="32" height="32" rx="6" fill="white"/>` +
    `<path transform="translate(3 3) scale(.0354)" d="${outline}" fill="${colour ?? ''}"/>` +
    `<text x="40" y="22" style="font: ${font}" fill="white">${escapeXml(plateNo)}</text>` +
    `</g></svg>`;
  return `data:image/svg+xml;charset=utf-8,${encodeURIComponent(picture)}`;
}

/** The keys of `vehicleModel`, by normalized name. */
const kindsByName = new Map(Object.keys(vehicleModel).map(kind => [normalizeName(kind), kind]));

/**
 * Returns the key of `vehicleModel` for a kind of vehicle, e.g. "FORKLIFTS" for "Fork Lifts". Returns unknown kinds
 * unchanged.
 */
export const getVehicleKind = (icon: string) => kindsByName.get(normalizeName(icon)) ?? icon;

/**
 * Returns the path to a vehicle's image file. Falls back to a car for unknown kinds, and to "No Transmission" for
 * unknown statuses.
 */
export function getVehicleImagePath(icon = '', status = '') {
  const kind = kindsByName.get(normalizeName(icon)) ?? 'CAR';
  return `assets/vtsicon/${kind}/${vehicleStatuses.includes(status) ? status : 'No Transmission'}.svg`;
}

/** Returns the outline for a kind of vehicle. Falls back to a car if the kind is missing or unknown. */
export const getVehicleOutline = (icon: string | null | undefined) =>
  vehicleModel[getVehicleKind(icon ?? '')] ?? vehicleModel['CAR'];
