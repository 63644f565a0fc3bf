/** Something that the server noticed about a vehicle. */
export interface Alert {
  plateNo: string;
  alertTypes: string;
  timeStamp?: string | null;
  description: string;
  additionalInfo: string;
  operatorName?: string;
}

const classes: Record<string, string> = {
  OVERSPEED: 'overspeed',
  POWERCUT: 'powercut',
  WOKEUP: 'wokeup',
  STOP: 'stop',
  TEMPRATURESENSOR1: 'temprature',
  TEMPRATURESENSOR2: 'temprature',
  TEMPRATURESENSOR3: 'temprature',
  TEMPRATURESENSOR4: 'temprature',
};

/** People search by what they read, and the search goes by the key: so each label is a part of its key. */
const labels: Record<string, string> = {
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

export function alertLabel({ alertTypes, additionalInfo }: Alert) {
  if (alertTypes === 'ENGINESTATUS') return additionalInfo === 'ENGINESTATUS ON' ? 'Engine on' : 'Engine off';
  return labels[alertTypes] ?? alertTypes;
}

/** Somebody may need help, or somebody tampers with the vehicle. */
export const isUrgent = ({ alertTypes }: Alert) => ['SOS', 'POWERCUT'].includes(alertTypes);

/** The colour class of an alert. */
export function colourClass({ alertTypes, additionalInfo }: Alert) {
  if (alertTypes === 'ENGINESTATUS') return additionalInfo === 'ENGINESTATUS ON' ? 'engineon' : 'engineoff';
  return classes[alertTypes] ?? 'idle';
}
