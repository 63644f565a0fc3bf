/** Layer numbers for a map's `clearLayers` and `fitBounds` methods. The drawing layer contains lines and zones. */
export const markerLayer = 1;
export const drawingLayer = 2;
