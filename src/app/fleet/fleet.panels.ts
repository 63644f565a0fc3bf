import { Type } from '@angular/core';
import type { PanelName } from './live/gridview-tab/vehicle-list';
import type { LiveRecord } from '@app/services/live/live-record';

interface SidePanel {
  loadComponent: () => Promise<Type<unknown>>;
  /** Returns the panel's inputs. Called again whenever the vehicle's live data changes. */
  buildInputs?: (vehicle: LiveRecord) => Record<string, unknown>;
}

/** The panels that can open beside the vehicle list, each in its own tab. */
export const sidePanels: Partial<Record<PanelName, SidePanel>> = {
  gridview: {
    loadComponent: () =>
      import('./live/gridview-tab/detail-view/detail-panel.component').then(m => m.DetailPanelComponent),
    buildInputs: vehicle => ({ vehicle }),
  },
  livetrack: {
    loadComponent: () =>
      import('@app/components/vtslivetrack/vtslivetrack.component').then(m => m.VtslivetrackComponent),
    buildInputs: vehicle => ({ gridLiveChange: vehicle }),
  },
  trackhistory: {
    loadComponent: () =>
      import('@app/components/vts-trackhistory/vts-trackhistory.component').then(m => m.VtsTrackhistoryComponent),
    buildInputs: vehicle => ({ gridLiveChange: vehicle }),
  },
  geofence: {
    loadComponent: () =>
      import('@app/components/vts-geofence/vts-geofence.component').then(m => m.VtsGeofenceComponent),
    buildInputs: vehicle => ({ vinGrid: vehicle.vin, gridLiveChange: vehicle }),
  },
  nearby: {
    loadComponent: () => import('@app/components/vts-nearby/vts-nearby.component').then(m => m.VtsNearbyComponent),
    buildInputs: vehicle => ({ gridLiveChange: vehicle }),
  },
  reports: {
    loadComponent: () => import('@app/components/reports/vts-reports.component').then(m => m.VtsReportsComponent),
    buildInputs: ({ plateNo }) => ({ plateNo }),
  },
  trip: {
    loadComponent: () =>
      import('@app/components/vts-trip-summary/vts-trip-summary.component').then(m => m.VtsTripSummaryComponent),
  },
};
