/** Layer numbers for map methods such as `clearLayers` and `fitBounds`. The drawing layer contains lines and zones. */
export const markerLayer = 1;
export const drawingLayer = 2;
