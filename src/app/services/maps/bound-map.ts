import type { AuthMapService, MapHandle } from './auth-map.service';

type OfOneMap = 'setCircleRadius' | 'circleGeoZone';
type WithMap = Exclude<keyof AuthMapService, 'loadMap' | OfOneMap>;
type Bound<F> = F extends (map: MapHandle, ...rest: infer Rest) => infer Result ? (...rest: Rest) => Result : never;

/** The methods of a map service without their first argument, the map. */
export type BoundMap = Pick<AuthMapService, OfOneMap> & { [Name in WithMap]: Bound<AuthMapService[Name]> };

export const bindMap = (maps: AuthMapService, map: MapHandle) =>
  new Proxy(maps, {
    get(_, name: keyof AuthMapService) {
      const operation = maps[name] as (...given: unknown[]) => unknown;
      const isOfOneMap = name === 'setCircleRadius' || name === 'circleGeoZone';
      return (...given: unknown[]) => operation.apply(maps, isOfOneMap ? given : [map, ...given]);
    },
  }) as unknown as BoundMap;
