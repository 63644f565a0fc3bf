import { textOrEmpty } from '@app/services/missing-values';
import { isEmptyResponse, isRecordList } from '@app/services/server/server';

/** A zone, together with one of its vehicles. The server sends one record per vehicle. */
export interface ZoneRecord {
  /** Id of the zone in lists, associations and deletions, in spite of the name. */
  Status: string | number;
  /** "---" or `null` if the zone has no vehicles. */
  Vin: string | null;
  id: string | number;
  Zone: string;
  Area: string;
  /** Centre and a point on the edge: "latitude,longitude|latitude,longitude". */
  Latlng: string | null;
  Shape: string;
  /** Id of the zone in changes. */
  Id: string | number;
}

export const zoneKinds = ['Preferred', 'Restricted'] as const;
export type ZoneKind = (typeof zoneKinds)[number];

export const getZoneKind = ({ Area }: ZoneRecord): ZoneKind => (Area === 'Restricted' ? 'Restricted' : 'Preferred');

/** One zone in a list. */
export interface ZoneSummary {
  /** Record with the vehicle that the list is about, if it is in the zone; otherwise the zone's first record. */
  record: ZoneRecord;
  /** Whether the vehicle that the list is about is in the zone. */
  isInside: boolean;
  /** Records of the zone that have a vehicle. */
  vehicles: ZoneRecord[];
}

/**
 * Parses the list of zones: each key stands for a zone and contains its records. Returns `undefined` for any other
 * response, such as a refusal.
 */
export function parseZones(response: unknown): Record<string, ZoneRecord[]> | undefined {
  if (isEmptyResponse(response)) return {};
  const isZoneList = response instanceof Object && Object.values(response).every(isRecordList);
  return isZoneList ? (response as Record<string, ZoneRecord[]>) : undefined;
}

const hasVehicle = ({ Vin }: ZoneRecord) => !!textOrEmpty(Vin);

/** Returns one entry per zone. `vin` is the vehicle that the list is about, if any. */
export const toZoneSummaries = (zones: Record<string, ZoneRecord[]>, vin?: string): ZoneSummary[] =>
  Object.values(zones)
    .filter(records => records.length)
    .map(records => {
      const vehicleRecord = vin ? records.find(({ Vin }) => Vin === vin) : undefined;
      return {
        record: vehicleRecord ?? records[0],
        isInside: !!vehicleRecord,
        vehicles: records.filter(hasVehicle),
      };
    });
