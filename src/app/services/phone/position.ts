export interface Position {
  lat: number;
  lng: number;
}

export const positionNotFoundText = 'Your position could not be found.';

/**
 * Returns the user's current position. Asks for permission if necessary, and rejects if permission is denied or the
 * position isn't available.
 */
export async function getCurrentPosition(): Promise<Position> {
  const { Geolocation } = await import('@capacitor/geolocation');
  const { coords } = await Geolocation.getCurrentPosition({ enableHighAccuracy: true });
  return { lat: coords.latitude, lng: coords.longitude };
}
