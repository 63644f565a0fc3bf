import { Type } from '@angular/core';
import type { PanelName } from './live/gridview-tab/vehicle-function/vehicle-function.component';
import type { LiveRecord } from '@app/services/live/live-record';

interface SidePanel {
  load: () => Promise<Type<unknown>>;
  /** Returns the panel's inputs. Called again after every report of the selected vehicle. */
  inputs?: (chosen: LiveRecord) => Record<string, unknown>;
}

/** The panels that can open beside the vehicle list. The side panel has a tab for each of them. */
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
