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
import { BoundMap, boundMap } from '@app/services/maps/bound-map';
import { commercialMap, tileMap } from '@app/services/maps/map-kinds';
import type { OpenlayerMapService } from '@app/services/maps/openlayer-map.service';
import type { Position } from '@app/services/phone/position';
import { Session } from '@app/services/session/session';
import { ChunkLoader } from '../chunk-loader';

/**
 * A map of the kind that the user chose, or always the tile map with `tilesOnly`. It fills its element, which needs a
 * height. As soon as it is there, `ready` hands over what the screen draws with. On the tile map, where it `picks`, a
 * click chooses a place, or the Enter key the centre; with `popup` a click opens the content of this element there.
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
      [attr.aria-description]="pickable() ? keys : null"
      (keydown.enter)="pickCentre($event)"
    ></div>
    @if (pickable() && state() === 'tiles') {
      <div class="map-centre" aria-hidden="true">
        <p>{{ keys }}</p>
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
  /** Groups the markers that lie close together. */
  readonly cluster = input(false, { transform: booleanAttribute });
  readonly popup = input(false, { transform: booleanAttribute });
  readonly pickable = input(false, { transform: booleanAttribute });

  readonly ready = output<BoundMap>();
  readonly pick = output<Position>();
  /** A marker of a map that groups them was clicked. */
  readonly markerClick = output<ClusterMarker>();

  protected readonly state = signal<'loading' | 'failed' | 'tiles' | 'commercial'>('loading');
  protected readonly keys = 'Arrow keys move the map, + and − zoom, Enter picks the centre';
  /** Whether the satellite picture is shown. */
  protected readonly layerModal = signal(false);
  private tiles?: OpenlayerMapService;
  private isLeft = false;

  constructor() {
    afterNextRender(() => void this.load());
    inject(DestroyRef).onDestroy(() => {
      this.isLeft = true;
      this.tiles?.close();
    });
  }

  protected async load() {
    this.state.set('loading');
    try {
      const isCommercial = !this.tilesOnly() && this.session.text('map') === 'GoogleMap';
      this.tiles = isCommercial ? undefined : await tileMap();
      const maps = this.tiles ?? (await commercialMap(this.session.data('appSettings')?.GoogleMapKey));
      await hasSize(this.area().nativeElement);
      if (this.isLeft) return;
      const clicked = (marker: ClusterMarker) => this.markerClick.emit(marker);
      const map = maps.loadMap(this.area().nativeElement, this.start(), this.cluster(), this.cluster() && clicked);
      this.tiles?.onClick(position => this.clickAt(position));
      this.state.set(isCommercial ? 'commercial' : 'tiles');
      this.ready.emit(boundMap(maps, map));
    } catch (failure) {
      this.state.set('failed');
      void this.chunkLoader.offerReload(failure);
    }
  }

  protected switchMap() {
    this.layerModal.update(isShown => !isShown);
    this.tiles!.showHybrid(this.layerModal());
  }

  /** The buttons in the map have the key for themselves. */
  protected pickCentre({ target, currentTarget }: Event) {
    if (target === currentTarget && this.pickable() && this.state() === 'tiles') this.pick.emit(this.tiles!.centre());
  }

  private clickAt(position: Position) {
    if (this.pickable()) this.pick.emit(position);
    if (this.popup()) this.tiles!.showPopup(position, this.popupContent().nativeElement);
  }
}

/** A map that begins without room cannot fit anything into its view. */
const hasSize = (element: HTMLElement) =>
  new Promise<void>(resolve => {
    const observer = new ResizeObserver(() => {
      if (!element.clientWidth || !element.clientHeight) return;
      observer.disconnect();
      resolve();
    });
    observer.observe(element);
  });
