import { textOrEmpty } from '@app/services/missing-values';
import { isEmptyResponse, isRecordList } from '@app/services/server/server';

/** A zone with one of its vehicles; `Vin` is "---" or null where it has none. */
export interface ZoneRecord {
  /** The zone's id for vehicles, lists and removal. */
  Status: string | number;
  Vin: string | null;
  id: string | number;
  Zone: string;
  Area: string;
  /** Its centre and a point of its rim. */
  Latlng: string | null;
  Shape: string;
  /** The zone's id for changes. */
  Id: string | number;
}

export const zoneKinds = ['Preferred', 'Restricted'] as const;
export type ZoneKind = (typeof zoneKinds)[number];

export const getZoneKind = ({ Area }: ZoneRecord): ZoneKind => (Area === 'Restricted' ? 'Restricted' : 'Preferred');

/** One zone as a list shows it. */
export interface ZoneSummary {
  /** That of the vehicle in question, or else the first. */
  record: ZoneRecord;
  /** Whether the vehicle in question is in the zone. */
  isInside: boolean;
  /** The records of its vehicles. */
  vehicles: ZoneRecord[];
}

/** By zone: a record for each of its vehicles, or a single one without. A refusal has other things in it. */
export function parseZones(answer: unknown): Record<string, ZoneRecord[]> | undefined {
  if (isEmptyResponse(answer)) return {};
  const isWhole = answer instanceof Object && Object.values(answer).every(isRecordList);
  return isWhole ? (answer as Record<string, ZoneRecord[]>) : undefined;
}

const hasVehicle = ({ Vin }: ZoneRecord) => !!textOrEmpty(Vin);

export const toZoneSummaries = (zones: Record<string, ZoneRecord[]>, vin?: string): ZoneSummary[] =>
  Object.values(zones)
    .filter(records => records.length)
    .map(records => {
      const own = vin ? records.find(({ Vin }) => Vin === vin) : undefined;
      return { record: own ?? records[0], isInside: !!own, vehicles: records.filter(hasVehicle) };
    });
