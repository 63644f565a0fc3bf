/** An event that the server reports to the user, such as speeding or a power cut. */
export interface Alert {
  plateNo: string;
  alertTypes: string;
  timeStamp?: string | null;
  description: string;
  additionalInfo: string;
  operatorName?: string;
}

/** CSS classes by alert type. Other types look like "idle", except `ENGINESTATUS`, which has its own classes. */
const colourClasses: Record<string, string> = {
  OVERSPEED: 'overspeed',
  POWERCUT: 'powercut',
  WOKEUP: 'wokeup',
  STOP: 'stop',
  // Servers also send the correct spelling, "TEMPERATURESENSOR1". Those alerts have the default colour.
  TEMPRATURESENSOR1: 'temprature',
  TEMPRATURESENSOR2: 'temprature',
  TEMPRATURESENSOR3: 'temprature',
  TEMPRATURESENSOR4: 'temprature',
};

/**
 * Labels by alert type. Users search for the label they see, but the search looks at the type, so the two may only
 * differ in spacing and case.
 */
const labelsByType: Record<string, string> = {
  OVERSPEED: 'Overspeed',
  ACSTATUS: 'AC status',
  IDLE: 'Idle',
  POWERCUT: 'Power cut',
  WOKEUP: 'Woke up',
  STOP: 'Stop',
  MOVEMENT: 'Movement',
  NOTRANSMISSION: 'No transmission',
  NOOPTIME: 'No op time',
  TOWED: 'Towed',
  EVENTALERT: 'Event alert',
  EVENTALERT1: 'Event alert 1',
  DOOROPEN: 'Door open',
  BOARDED: 'Boarded',
  LEFT: 'Left',
  ABSENT: 'Absent',
  TEMPERATURESENSOR1: 'Temperature sensor 1',
  TEMPERATURESENSOR2: 'Temperature sensor 2',
  TEMPERATURESENSOR3: 'Temperature sensor 3',
  TEMPERATURESENSOR4: 'Temperature sensor 4',
};

const isEngineOn = (additionalInfo: string) => additionalInfo === 'ENGINESTATUS ON';

export function getAlertLabel({ alertTypes, additionalInfo }: Alert) {
  if (alertTypes === 'ENGINESTATUS') return isEngineOn(additionalInfo) ? 'Engine on' : 'Engine off';
  return labelsByType[alertTypes] ?? alertTypes;
}

/** Whether the alert could mean an emergency, or that someone has tampered with the vehicle. */
export const isUrgent = ({ alertTypes }: Alert) => ['SOS', 'POWERCUT'].includes(alertTypes);

/** Returns the CSS class that gives an alert its colour. */
export function getColourClass({ alertTypes, additionalInfo }: Alert) {
  if (alertTypes === 'ENGINESTATUS') return isEngineOn(additionalInfo) ? 'engineon' : 'engineoff';
  return colourClasses[alertTypes] ?? 'idle';
}
