import {
  afterNextRender,
  booleanAttribute,
  Component,
  DestroyRef,
  ElementRef,
  inject,
  input,
  output,
  signal,
  viewChild,
  ViewEncapsulation,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import type { ClusterMarker } from '@app/services/maps/auth-map.service';
import { BoundMap, bindMap } from '@app/services/maps/bound-map';
import { loadCommercialMap, loadTileMap } from '@app/services/maps/map-kinds';
import type { OpenlayerMapService } from '@app/services/maps/openlayer-map.service';
import type { Position } from '@app/services/phone/position';
import { Session } from '@app/services/session/session';
import { ChunkLoader } from '../chunk-loader';

/**
 * Shows the commercial map or the tile map, depending on the user's settings. With `tilesOnly`, it's always the tile
 * map. By default, the map is as tall as its parent, but at least 160 pixels. Once the map has loaded, `ready` emits
 * the object that the page uses to draw on it.
 *
 * Two of the inputs only work with the tile map:
 *
 * - With `pickable`, the user can click the map to pick a position, or press Enter to pick its centre.
 * - With `popup`, a click on the map opens the projected content in a popup there.
 */
@Component({
  selector: 'app-map',
  imports: [IonButton, IonIcon, IonSpinner],
  template: `
    <div
      #area
      class="map-area"
      tabindex="0"
      role="application"
      aria-label="Map"
      [attr.aria-description]="pickable() ? keyboardHint : null"
      (keydown.enter)="pickCentre($event)"
    ></div>
    @if (pickable() && state() === 'tiles') {
      <div class="map-centre" aria-hidden="true">
        <p>{{ keyboardHint }}</p>
      </div>
    }
    @switch (state()) {
      @case ('loading') {
        <div class="map-notice"><ion-spinner aria-label="The map is loading" /></div>
      }
      @case ('failed') {
        <div class="map-notice" role="alert">
          <p>The map could not be loaded.</p>
          <ion-button class="tool" fill="outline" (click)="load()">Try again</ion-button>
        </div>
      }
      @case ('tiles') {
        <button type="button" class="map-layers" [attr.aria-pressed]="layerModal()" (click)="switchMap()">
          <ion-icon name="layers-outline" aria-hidden="true" />
          {{ layerModal() ? 'Road map' : 'Satellite' }}
        </button>
      }
    }
    <div hidden>
      <div #popupContent><ng-content /></div>
    </div>
  `,
  styleUrl: './map.component.css',
  encapsulation: ViewEncapsulation.None,
})
export class MapComponent {
  private readonly chunkLoader = inject(ChunkLoader);
  private readonly session = inject(Session);
  private readonly area = viewChild.required<ElementRef<HTMLElement>>('area');
  private readonly popupContent = viewChild.required<ElementRef<HTMLElement>>('popupContent');

  readonly start = input<Position>({ lat: 17.786351, lng: 78.09082 });
  readonly tilesOnly = input(false, { transform: booleanAttribute });
  /** Required for `addClusteringMarkers`, which combines markers that are close together. */
  readonly cluster = input(false, { transform: booleanAttribute });
  readonly popup = input(false, { transform: booleanAttribute });
  readonly pickable = input(false, { transform: booleanAttribute });

  readonly ready = output<BoundMap>();
  readonly pick = output<Position>();
  /**
   * Emits when the user clicks a marker, but only if `cluster` is set. On the tile map, a click anywhere counts as a
   * click on the nearest marker or group.
   */
  readonly markerClick = output<ClusterMarker>();

  protected readonly state = signal<'loading' | 'failed' | 'tiles' | 'commercial'>('loading');
  protected readonly keyboardHint = 'Arrow keys move the map, + and − zoom, Enter picks the centre';
  /** Whether the map shows satellite images instead of the road map. */
  protected readonly layerModal = signal(false);
  private tileMap?: OpenlayerMapService;
  private isDestroyed = false;

  constructor() {
    afterNextRender(() => void this.load());
    inject(DestroyRef).onDestroy(() => {
      this.isDestroyed = true;
      this.tileMap?.close();
    });
  }

  protected async load() {
    this.state.set('loading');
    try {
      const isCommercial = !this.tilesOnly() && this.session.getText('map') === 'GoogleMap';
      this.tileMap = isCommercial ? undefined : await loadTileMap();
      const mapService = this.tileMap ?? (await loadCommercialMap(this.session.getData('appSettings')?.GoogleMapKey));
      await waitForSize(this.area().nativeElement);
      if (this.isDestroyed) return;
      const emitMarkerClick = (marker: ClusterMarker) => this.markerClick.emit(marker);
      const map = mapService.loadMap(
        this.area().nativeElement,
        this.start(),
        this.cluster(),
        this.cluster() && emitMarkerClick,
      );
      this.tileMap?.onClick(position => this.handleClick(position));
      this.state.set(isCommercial ? 'commercial' : 'tiles');
      this.ready.emit(bindMap(mapService, map));
    } catch (error) {
      this.state.set('failed');
      void this.chunkLoader.offerReload(error);
    }
  }

  protected switchMap() {
    this.layerModal.update(isShown => !isShown);
    this.tileMap!.showHybrid(this.layerModal());
  }

  protected pickCentre({ target, currentTarget }: Event) {
    // Pressing Enter on a button inside the map should only trigger that button.
    const isOnButton = target !== currentTarget;
    const canPick = this.pickable() && this.state() === 'tiles';
    if (canPick && !isOnButton) this.pick.emit(this.tileMap!.centre());
  }

  private handleClick(position: Position) {
    if (this.pickable()) this.pick.emit(position);
    if (this.popup()) this.tileMap!.showPopup(position, this.popupContent().nativeElement);
  }
}

/** Waits until the element has a size, because the map needs one to work out which area to show. */
const waitForSize = (element: HTMLElement) =>
  new Promise<void>(resolve => {
    const observer = new ResizeObserver(() => {
      if (!element.clientWidth || !element.clientHeight) return;
      observer.disconnect();
      resolve();
    });
    observer.observe(element);
  });
