import { Type } from '@angular/core';
import type { PanelName } from './live/gridview-tab/vehicle-function/vehicle-function.component';
import type { LiveRecord } from '@app/services/live/live-record';

interface SidePanel {
  load: () => Promise<Type<unknown>>;
  /** What the panel is handed, anew whenever the chosen vehicle reports. */
  inputs?: (chosen: LiveRecord) => Record<string, unknown>;
}

/** What can stand beside the list. The function bar offers the panels that are named here. */
export const sidePanels: Partial<Record<PanelName, SidePanel>> = {
  gridview: {
    load: () => import('./live/gridview-tab/detail-view/detail-panel.component').then(m => m.DetailPanelComponent),
    inputs: vehicle => ({ vehicle }),
  },
  livetrack: {
    load: () => import('@app/components/vtslivetrack/vtslivetrack.component').then(m => m.VtslivetrackComponent),
    inputs: vehicle => ({ gridLiveChange: vehicle }),
  },
  trackhistory: {
    load: () =>
      import('@app/components/vts-trackhistory/vts-trackhistory.component').then(m => m.VtsTrackhistoryComponent),
    inputs: vehicle => ({ gridLiveChange: vehicle }),
  },
  geofence: {
    load: () => import('@app/components/vts-geofence/vts-geofence.component').then(m => m.VtsGeofenceComponent),
    inputs: vehicle => ({ vinGrid: vehicle.vin, gridLiveChange: vehicle }),
  },
  nearby: {
    load: () => import('@app/components/vts-nearby/vts-nearby.component').then(m => m.VtsNearbyComponent),
    inputs: vehicle => ({ gridLiveChange: vehicle }),
  },
  reports: {
    load: () => import('@app/components/reports/vts-reports.component').then(m => m.VtsReportsComponent),
    inputs: ({ plateNo }) => ({ plateNo }),
  },
  trip: {
    load: () =>
      import('@app/components/vts-trip-summary/vts-trip-summary.component').then(m => m.VtsTripSummaryComponent),
  },
};
