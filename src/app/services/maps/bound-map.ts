import type { AuthMapService, MapHandle } from './auth-map.service';

/**
 * Methods, apart from `loadMap`, that don't take the map as their first argument. Keep this list in sync with
 * `bindMap`.
 */
type MethodWithoutMap = 'setCircleRadius' | 'circleGeoZone';
type MethodWithMap = Exclude<keyof AuthMapService, 'loadMap' | MethodWithoutMap>;
type WithoutMap<Method> = Method extends (map: MapHandle, ...args: infer Args) => infer Result
  ? (...args: Args) => Result
  : never;

/** The methods of a map service, bound to a particular map so that callers don't have to pass it. */
export type BoundMap = Pick<AuthMapService, MethodWithoutMap> & {
  [Name in MethodWithMap]: WithoutMap<AuthMapService[Name]>;
};

/** Returns a map service's methods with `map` already filled in as their first argument. */
export const bindMap = (mapService: AuthMapService, map: MapHandle) =>
  new Proxy(mapService, {
    get(_, name: keyof AuthMapService) {
      const method = mapService[name] as (...args: unknown[]) => unknown;
      const expectsMap = name !== 'setCircleRadius' && name !== 'circleGeoZone';
      return (...args: unknown[]) => method.apply(mapService, expectsMap ? [map, ...args] : args);
    },
  }) as unknown as BoundMap;
