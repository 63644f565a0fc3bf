/** Layer numbers for `clearLayers` and `fitBounds` of a map: its markers, and its lines and zones. */
export const markerLayer = 1;
export const drawingLayer = 2;
