import { textOrEmpty } from '@app/services/missing-values';
import { isEmptyResponse, isRecordList } from '@app/services/server/server';

/** A zone, together with one of its vehicles. The server sends one record per vehicle. */
export interface ZoneRecord {
  /** Id of the zone in lists, associations and deletions. It is not a status, in spite of the name. */
  Status: string | number;
  /** "---" or `null` if the zone has no vehicles. */
  Vin: string | null;
  id: string | number;
  Zone: string;
  Area: string;
  /** Centre and a point on the edge: "latitude,longitude|latitude,longitude". */
  Latlng: string | null;
  Shape: string;
  /** Id of the zone in requests that change it. */
  Id: string | number;
}

export const zoneTypes = ['Preferred', 'Restricted'] as const;
export type ZoneType = (typeof zoneTypes)[number];

export const getZoneType = ({ Area }: ZoneRecord): ZoneType => (Area === 'Restricted' ? 'Restricted' : 'Preferred');

/** A zone in a list, which may be about a certain vehicle. */
export interface ZoneSummary {
  /** The zone's record for the vehicle that the list is about. If there is none, the first record of the zone. */
  record: ZoneRecord;
  /** Whether the vehicle that the list is about is associated with the zone. */
  isAssociated: boolean;
  /** Records of all vehicles that are associated with the zone. */
  vehicles: ZoneRecord[];
}

/**
 * Parses the list of zones, which contains the records of each zone under a key of its own. Returns `undefined` for any
 * other response, such as a refusal.
 */
export function parseZones(response: unknown): Record<string, ZoneRecord[]> | undefined {
  if (isEmptyResponse(response)) return {};
  const isZoneList = response instanceof Object && Object.values(response).every(isRecordList);
  return isZoneList ? (response as Record<string, ZoneRecord[]>) : undefined;
}

const hasVehicle = ({ Vin }: ZoneRecord) => !!textOrEmpty(Vin);

/** Returns one summary per zone. `vin` is the vehicle that the list is about, if any. */
export const toZoneSummaries = (zones: Record<string, ZoneRecord[]>, vin?: string): ZoneSummary[] =>
  Object.values(zones)
    .filter(records => records.length)
    .map(records => {
      const vehicleRecord = vin ? records.find(({ Vin }) => Vin === vin) : undefined;
      return {
        record: vehicleRecord ?? records[0],
        isAssociated: !!vehicleRecord,
        vehicles: records.filter(hasVehicle),
      };
    });
