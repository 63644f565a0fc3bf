// A stand-in for the map script that `GoogleMapService` needs. It implements just enough of the API for the app. Tiles
// and markers are images, while lines and areas share a single SVG.
(() => {
  const tilesUrl = new URL('/tiles/vt/', document.currentScript.src);
  const tileSize = 256;
  const earthRadius = 6378137;
  const radians = Math.PI / 180;

  const listeners = new WeakMap();
  const event = {
    addListener(target, eventName, handler) {
      const listener = { target, eventName, handler };
      listeners.set(target, [...(listeners.get(target) ?? []), listener]);
      return listener;
    },
    removeListener(listener) {
      const others = (listeners.get(listener.target) ?? []).filter(other => other !== listener);
      listeners.set(listener.target, others);
    },
    trigger(target, eventName, ...args) {
      for (const listener of listeners.get(target) ?? [])
        if (listener.eventName === eventName) listener.handler(...args);
    },
  };

  class LatLng {
    /** Accepts either a latitude and a longitude, or a single position (`LatLng` or `{ lat, lng }`). */
    constructor(latOrPosition, lng) {
      const isPosition = typeof latOrPosition === 'object' && latOrPosition !== null;
      const position = isPosition ? toLiteral(latOrPosition) : { lat: latOrPosition, lng };
      this.lat = () => position.lat;
      this.lng = () => position.lng;
    }
    toJSON() {
      return { lat: this.lat(), lng: this.lng() };
    }
    equals(other) {
      return this.lat() === other.lat() && this.lng() === other.lng();
    }
  }
  /**
   * Converts a position to a plain `{ lat, lng }` object. Like the real API, we accept positions in this form or as
   * `LatLng`.
   */
  const toLiteral = position => (typeof position.lat === 'function' ? position.toJSON() : position);

  class LatLngBounds {
    constructor(southWest, northEast) {
      // Bounds created without corners stay empty until the first call to `extend`.
      if (southWest) this.extend(southWest);
      if (northEast) this.extend(northEast);
    }
    extend(position) {
      const { lat, lng } = toLiteral(position);
      this.south = Math.min(this.south ?? lat, lat);
      this.north = Math.max(this.north ?? lat, lat);
      this.west = Math.min(this.west ?? lng, lng);
      this.east = Math.max(this.east ?? lng, lng);
      return this;
    }
    contains(position) {
      const { lat, lng } = toLiteral(position);
      return lat >= this.south && lat <= this.north && lng >= this.west && lng <= this.east;
    }
    getSouthWest = () => new LatLng(this.south, this.west);
    getNorthEast = () => new LatLng(this.north, this.east);
    getCenter = () => new LatLng((this.south + this.north) / 2, (this.west + this.east) / 2);
    toJSON = () => ({ south: this.south, west: this.west, north: this.north, east: this.east });
  }

  class Point {
    constructor(x, y) {
      Object.assign(this, { x, y });
    }
  }

  /** Projects a position onto the world map at this zoom level, in pixels from the north-west corner. */
  const toWorldPixels = (position, zoom) => {
    const { lat, lng } = toLiteral(position);
    const sine = Math.sin(lat * radians);
    const worldSize = tileSize * 2 ** zoom;
    const y = (0.5 - Math.log((1 + sine) / (1 - sine)) / (4 * Math.PI)) * worldSize;
    return new Point((lng / 360 + 0.5) * worldSize, y);
  };
  /** The inverse of `toWorldPixels`. */
  const toPosition = ({ x, y }, zoom) => {
    const worldSize = tileSize * 2 ** zoom;
    const lat = Math.atan(Math.sinh(Math.PI * (1 - (2 * y) / worldSize))) / radians;
    return new LatLng(lat, (x / worldSize - 0.5) * 360);
  };

  class MapView {
    /** The markers, shapes and info windows on the map. */
    overlays = new Set();

    constructor(element, { center, zoom = 4 }) {
      this.element = element;
      this.zoom = zoom;
      this.center = new LatLng(center);
      element.innerHTML = `
        <div style="position:absolute;inset:0;overflow:hidden;background:#e5e3df;cursor:grab;touch-action:none">
          <div data-tiles></div>
          <svg style="position:absolute;width:100%;height:100%;pointer-events:none"></svg>
          <div data-markers></div>
          <div style="position:absolute;right:10px;bottom:24px;display:grid;box-shadow:0 1px 4px #0005">
            <button type="button" aria-label="Zoom in">+</button><button type="button" aria-label="Zoom out">−</button>
          </div>
        </div>`;
      this.tileArea = element.querySelector('[data-tiles]');
      this.markerArea = element.querySelector('[data-markers]');
      this.svg = element.querySelector('svg');
      const [zoomInButton, zoomOutButton] = element.querySelectorAll('button');
      for (const button of [zoomInButton, zoomOutButton])
        button.style.cssText = 'width:40px;height:40px;border:0;background:#fff;color:#666;font-size:24px';
      zoomInButton.onclick = () => this.setZoom(this.zoom + 1);
      zoomOutButton.onclick = () => this.setZoom(this.zoom - 1);
      this.listenToPointer(element.firstElementChild);
      new ResizeObserver(() => this.scheduleDrawing()).observe(element);
    }

    /** Lets the user drag the map, and zoom with the mouse wheel. */
    listenToPointer(area) {
      let lastPoint;
      area.onpointerdown = ({ target, clientX: x, clientY: y }) => {
        if (!target.closest('button')) lastPoint = { x, y };
      };
      area.onpointermove = ({ clientX: x, clientY: y }) => {
        if (!lastPoint) return;
        const middle = toWorldPixels(this.center, this.zoom);
        this.setCenter(toPosition({ x: middle.x - x + lastPoint.x, y: middle.y - y + lastPoint.y }, this.zoom));
        lastPoint = { x, y };
      };
      area.onpointerup = area.onpointerleave = () => (lastPoint = undefined);
      area.onwheel = wheelEvent => {
        wheelEvent.preventDefault();
        this.setZoom(this.zoom - Math.sign(wheelEvent.deltaY));
      };
    }

    addListener = (eventName, handler) => event.addListener(this, eventName, handler);
    getDiv = () => this.element;
    getCenter = () => this.center;
    getZoom = () => this.zoom;
    getProjection = () => this.projection;
    getMapCapabilities = () => ({});
    projection = {
      fromLatLngToDivPixel: position => this.toMapPixels(position),
      fromDivPixelToLatLng: ({ x, y }) => {
        const corner = this.topLeftCorner();
        return toPosition({ x: x + corner.x, y: y + corner.y }, this.zoom);
      },
    };

    setCenter(center) {
      this.center = new LatLng(center);
      this.scheduleDrawing();
    }

    setZoom(zoom) {
      this.zoom = Math.min(20, Math.max(2, zoom));
      this.scheduleDrawing();
    }

    getBounds() {
      const { clientWidth: right, clientHeight: bottom } = this.element;
      const southWest = this.projection.fromDivPixelToLatLng({ x: 0, y: bottom });
      const northEast = this.projection.fromDivPixelToLatLng({ x: right, y: 0 });
      return new LatLngBounds(southWest, northEast);
    }

    /** Centres the map on the bounds and zooms in as far as possible, while leaving some padding around them. */
    fitBounds(bounds, padding = 45) {
      const maxWidth = this.element.clientWidth - 2 * padding;
      const maxHeight = this.element.clientHeight - 2 * padding;
      for (this.zoom = 20; this.zoom > 2; this.zoom--) {
        const southWest = toWorldPixels(bounds.getSouthWest(), this.zoom);
        const northEast = toWorldPixels(bounds.getNorthEast(), this.zoom);
        if (northEast.x - southWest.x <= maxWidth && southWest.y - northEast.y <= maxHeight) break;
      }
      this.setCenter(bounds.getCenter());
    }

    /** Returns the world map coordinates of the visible area's top left corner, in pixels. */
    topLeftCorner() {
      const middle = toWorldPixels(this.center, this.zoom);
      return new Point(middle.x - this.element.clientWidth / 2, middle.y - this.element.clientHeight / 2);
    }

    /** Converts a position to pixels from the top left corner of the visible area. */
    toMapPixels(position) {
      const corner = this.topLeftCorner();
      const { x, y } = toWorldPixels(position, this.zoom);
      return new Point(x - corner.x, y - corner.y);
    }

    /** Batches changes into one redraw per frame. Fires `idle` shortly after the last change. */
    scheduleDrawing() {
      this.scheduledFrame ??= requestAnimationFrame(() => {
        this.scheduledFrame = undefined;
        this.drawTiles();
        this.overlays.forEach(overlay => overlay.draw());
      });
      clearTimeout(this.idleTimer);
      this.idleTimer = setTimeout(() => event.trigger(this, 'idle'), 100);
    }

    drawTiles() {
      const { x: left, y: top } = this.topLeftCorner();
      const { clientWidth, clientHeight } = this.element;
      const previousTiles = new Map([...this.tileArea.children].map(tile => [tile.src, tile]));
      const visibleTiles = [];
      for (let row = Math.floor(top / tileSize); row * tileSize < top + clientHeight; row++) {
        for (let column = Math.floor(left / tileSize); column * tileSize < left + clientWidth; column++) {
          const src = new URL(`lyrs=m&x=${column}&y=${row}&z=${this.zoom}`, tilesUrl).href;
          const tile =
            previousTiles.get(src) ?? Object.assign(new Image(tileSize, tileSize), { src, draggable: false });
          tile.style.cssText = `position:absolute;left:${column * tileSize - left}px;top:${row * tileSize - top}px`;
          visibleTiles.push(tile);
        }
      }
      this.tileArea.replaceChildren(...visibleTiles);
    }
  }

  /**
   * Base class for markers, shapes and info windows. Subclasses build their element in `createElement` and position it
   * in `draw`.
   */
  class Overlay {
    constructor(options = {}) {
      this.options = { ...options };
      if (options.map) this.setMap(options.map);
    }
    addListener = (eventName, handler) => event.addListener(this, eventName, handler);
    getMap = () => this.map ?? null;
    setMap(map) {
      if (map === this.getMap()) return;
      this.map?.overlays.delete(this);
      this.element?.remove();
      this.map = map;
      if (!map) return;
      this.element = this.createElement();
      map.overlays.add(this);
      this.draw();
    }
    setOption(name, value) {
      this.options[name] = value;
      if (this.map) this.draw();
    }
  }

  class Marker extends Overlay {
    static MAX_ZINDEX = 1000000;
    getPosition = () => new LatLng(this.options.position);
    getIcon = () => this.options.icon;
    getTitle = () => this.options.title;
    getVisible = () => true;
    setPosition = position => this.setOption('position', position);
    setIcon = icon => this.setOption('icon', icon);

    createElement() {
      const element = document.createElement('div');
      element.style.cssText = 'position:absolute;width:0;height:0;display:grid;cursor:pointer';
      element.title = this.options.title ?? '';
      element.append(new Image(), document.createElement('span'));
      element.onclick = () => event.trigger(this, 'click', { latLng: this.getPosition() });
      this.map.markerArea.append(element);
      return element;
    }

    draw() {
      const { icon, label, position } = this.options;
      const { x, y } = this.map.toMapPixels(position);
      this.element.style.left = `${x}px`;
      this.element.style.top = `${y}px`;
      const iconOptions = typeof icon === 'string' ? { url: icon } : icon;
      const [image, text] = this.element.children;
      this.drawIcon(image, iconOptions);
      this.drawLabel(text, label, iconOptions.labelOrigin);
    }

    drawIcon(image, { url, anchor }) {
      if (image.getAttribute('src') !== url) image.src = url;
      // Without an anchor, the middle of the icon's bottom edge marks the position.
      const offset = anchor ? `${-anchor.x}px ${-anchor.y}px` : '-50% -100%';
      image.style.cssText = `position:absolute;translate:${offset}`;
    }

    drawLabel(text, label, labelOrigin) {
      text.textContent = label?.text ?? '';
      const { color, fontSize, fontWeight } = label ?? {};
      Object.assign(text.style, { color, fontSize, fontWeight, position: 'absolute', whiteSpace: 'nowrap' });
      // Without a `labelOrigin`, the label is centred on the marker's position. Otherwise, the origin is relative to
      // the icon's top left corner. We assume a vehicle icon here: 32 pixels wide and high, with the middle of its
      // bottom edge at the position.
      const x = labelOrigin ? labelOrigin.x - 16 : 0;
      const y = labelOrigin ? labelOrigin.y - 32 : 0;
      text.style.translate = `calc(${x}px - 50%) calc(${y}px - 50%)`;
    }
  }

  class Shape extends Overlay {
    createElement() {
      const shape = document.createElementNS('http://www.w3.org/2000/svg', 'path');
      const { strokeColor, strokeOpacity, strokeWeight, fillColor = 'none', fillOpacity = 1 } = this.options;
      const attributes = {
        stroke: strokeColor,
        'stroke-opacity': strokeOpacity,
        'stroke-width': strokeWeight,
        fill: fillColor,
        'fill-opacity': fillOpacity,
      };
      for (const [name, value] of Object.entries(attributes)) shape.setAttribute(name, value);
      this.map.svg.append(shape);
      return shape;
    }
    draw() {
      const pixels = this.listPositions().map(position => this.map.toMapPixels(position));
      this.element.setAttribute('d', `M${pixels.map(({ x, y }) => `${x} ${y}`).join('L')}`);
    }
  }

  class Polyline extends Shape {
    constructor({ map, path, ...options }) {
      super(options);
      this.path = path.map(position => new LatLng(position));
      this.setMap(map);
    }
    listPositions = () => this.path;
    getPath = () => ({
      getArray: () => this.path,
      getLength: () => this.path.length,
      setAt: (index, position) => {
        this.path[index] = position;
        if (this.map) this.draw();
      },
      push: position => {
        this.path.push(position);
        if (this.map) this.draw();
      },
    });
  }

  class Circle extends Shape {
    constructor({ map, ...options }) {
      super(options);
      this.setMap(map);
    }
    getCenter = () => new LatLng(this.options.center);
    getRadius = () => this.options.radius;
    setRadius = radius => this.setOption('radius', radius);
    /** Approximates the circle as a polygon with a corner every five degrees. */
    listPositions() {
      const { lat, lng } = toLiteral(this.options.center);
      const radiusInDegrees = this.options.radius / earthRadius / radians;
      return Array.from({ length: 73 }, (_, i) => {
        const angle = i * 5 * radians;
        return {
          lat: lat + radiusInDegrees * Math.cos(angle),
          lng: lng + (radiusInDegrees * Math.sin(angle)) / Math.cos(lat * radians),
        };
      });
    }
  }

  class InfoWindow extends Overlay {
    open(map, anchor) {
      this.anchor = anchor;
      this.setMap(map);
    }
    close = () => this.setMap(null);

    createElement() {
      const element = document.createElement('div');
      element.style.cssText =
        'position:absolute;z-index:1;translate:-50% calc(-100% - 44px);width:max-content;max-width:300px;' +
        'padding:12px 36px 12px 12px;border-radius:8px;background:#fff;box-shadow:0 2px 7px #0005';
      const closeButton = Object.assign(document.createElement('button'), { textContent: '×', ariaLabel: 'Close' });
      closeButton.style.cssText = 'position:absolute;right:4px;top:4px;border:0;background:none;font-size:20px';
      closeButton.onclick = this.close;
      element.append(closeButton, this.options.content);
      this.map.markerArea.append(element);
      return element;
    }
    draw() {
      const { x, y } = this.map.toMapPixels(this.anchor.getPosition());
      Object.assign(this.element.style, { left: `${x}px`, top: `${y}px` });
    }
  }

  /**
   * Not a class, because the marker clustering library copies these methods with a `for…in` loop, which skips class
   * methods.
   */
  function OverlayView() {}
  OverlayView.prototype = {
    setMap(map) {
      if (this.currentMap) this.onRemove();
      this.currentMap = map;
      if (map) setTimeout(() => this.onAdd());
    },
    getMap() {
      return this.currentMap;
    },
    getProjection() {
      return this.currentMap.projection;
    },
  };

  window.google = {
    maps: { event, LatLng, LatLngBounds, Point, Map: MapView, Marker, Polyline, Circle, InfoWindow, OverlayView },
  };
})();
