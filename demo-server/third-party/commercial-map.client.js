// The part of the commercial web map's interface that the app uses, drawn with tiles, images and one SVG.
(() => {
  const tiles = new URL('/tiles/vt/', document.currentScript.src);
  const tileSize = 256;
  const earthRadius = 6378137;
  const radians = Math.PI / 180;

  const listeners = new WeakMap();
  const event = {
    addListener(target, name, run) {
      const listener = { target, name, run };
      listeners.set(target, [...(listeners.get(target) ?? []), listener]);
      return listener;
    },
    removeListener(listener) {
      const others = (listeners.get(listener.target) ?? []).filter(other => other !== listener);
      listeners.set(listener.target, others);
    },
    trigger(target, name, ...given) {
      for (const listener of listeners.get(target) ?? []) if (listener.name === name) listener.run(...given);
    },
  };

  class LatLng {
    constructor(lat, lng) {
      const at = typeof lat === 'object' && lat !== null ? plain(lat) : { lat, lng };
      this.lat = () => at.lat;
      this.lng = () => at.lng;
    }
    toJSON() {
      return { lat: this.lat(), lng: this.lng() };
    }
    equals(other) {
      return this.lat() === other.lat() && this.lng() === other.lng();
    }
  }
  const plain = at => (typeof at.lat === 'function' ? at.toJSON() : at);

  class LatLngBounds {
    constructor(southWest, northEast) {
      [southWest, northEast].filter(Boolean).forEach(at => this.extend(at));
    }
    extend(at) {
      const { lat, lng } = plain(at);
      this.south = Math.min(this.south ?? lat, lat);
      this.north = Math.max(this.north ?? lat, lat);
      this.west = Math.min(this.west ?? lng, lng);
      this.east = Math.max(this.east ?? lng, lng);
      return this;
    }
    contains(at) {
      const { lat, lng } = plain(at);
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

  /** Pixels from the north-west corner of the world. */
  const toPixels = (at, zoom) => {
    const { lat, lng } = plain(at);
    const sine = Math.sin(lat * radians);
    const world = tileSize * 2 ** zoom;
    return new Point((lng / 360 + 0.5) * world, (0.5 - Math.log((1 + sine) / (1 - sine)) / (4 * Math.PI)) * world);
  };
  const toPosition = ({ x, y }, zoom) => {
    const world = tileSize * 2 ** zoom;
    return new LatLng(Math.atan(Math.sinh(Math.PI * (1 - (2 * y) / world))) / radians, (x / world - 0.5) * 360);
  };

  class MapView {
    parts = new Set();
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
      this.area = element.firstElementChild;
      this.tileArea = element.querySelector('[data-tiles]');
      this.markerArea = element.querySelector('[data-markers]');
      this.svg = element.querySelector('svg');
      element.querySelectorAll('button').forEach((button, i) => {
        button.style.cssText = 'width:40px;height:40px;border:0;background:#fff;color:#666;font-size:24px';
        button.onclick = () => this.setZoom(this.zoom + (i ? -1 : 1));
      });
      this.follow(this.area);
      new ResizeObserver(() => this.change()).observe(element);
    }

    /** Dragging and the wheel. */
    follow(area) {
      let last;
      area.onpointerdown = ({ target, clientX: x, clientY: y }) => {
        if (!target.closest('button')) last = { x, y };
      };
      area.onpointermove = ({ clientX: x, clientY: y }) => {
        if (!last) return;
        const middle = toPixels(this.center, this.zoom);
        this.setCenter(toPosition({ x: middle.x - x + last.x, y: middle.y - y + last.y }, this.zoom));
        last = { x, y };
      };
      area.onpointerup = area.onpointerleave = () => (last = undefined);
      area.onwheel = turned => {
        turned.preventDefault();
        this.setZoom(this.zoom - Math.sign(turned.deltaY));
      };
    }

    addListener = (name, run) => event.addListener(this, name, run);
    getDiv = () => this.element;
    getCenter = () => this.center;
    getZoom = () => this.zoom;
    getProjection = () => this.projection;
    getMapCapabilities = () => ({});
    projection = {
      fromLatLngToDivPixel: at => this.place(at),
      fromDivPixelToLatLng: ({ x, y }) => toPosition({ x: x + this.corner().x, y: y + this.corner().y }, this.zoom),
    };

    setCenter(center) {
      this.center = new LatLng(center);
      this.change();
    }

    setZoom(zoom) {
      this.zoom = Math.min(20, Math.max(2, zoom));
      this.change();
    }

    getBounds() {
      const { clientWidth: x, clientHeight: y } = this.element;
      const { fromDivPixelToLatLng } = this.projection;
      return new LatLngBounds(fromDivPixelToLatLng({ x: 0, y }), fromDivPixelToLatLng({ x, y: 0 }));
    }

    fitBounds(bounds, padding = 45) {
      const { clientWidth, clientHeight } = this.element;
      for (this.zoom = 20; this.zoom > 2; this.zoom--) {
        const [low, high] = [toPixels(bounds.getSouthWest(), this.zoom), toPixels(bounds.getNorthEast(), this.zoom)];
        if (high.x - low.x <= clientWidth - 2 * padding && low.y - high.y <= clientHeight - 2 * padding) break;
      }
      this.setCenter(bounds.getCenter());
    }

    corner() {
      const middle = toPixels(this.center, this.zoom);
      return new Point(middle.x - this.element.clientWidth / 2, middle.y - this.element.clientHeight / 2);
    }

    place(at) {
      const [corner, { x, y }] = [this.corner(), toPixels(at, this.zoom)];
      return new Point(x - corner.x, y - corner.y);
    }

    /** Draws once for all changes of a moment; a while after the last one the map is idle. */
    change() {
      this.frame ??= requestAnimationFrame(() => {
        this.frame = undefined;
        this.drawTiles();
        this.parts.forEach(part => part.draw());
      });
      clearTimeout(this.rest);
      this.rest = setTimeout(() => event.trigger(this, 'idle'), 100);
    }

    drawTiles() {
      const { x: left, y: top } = this.corner();
      const { clientWidth, clientHeight } = this.element;
      const old = new Map([...this.tileArea.children].map(tile => [tile.src, tile]));
      const shown = [];
      for (let y = Math.floor(top / tileSize); y * tileSize < top + clientHeight; y++) {
        for (let x = Math.floor(left / tileSize); x * tileSize < left + clientWidth; x++) {
          const src = new URL(`lyrs=m&x=${x}&y=${y}&z=${this.zoom}`, tiles).href;
          const tile = old.get(src) ?? Object.assign(new Image(tileSize, tileSize), { src, draggable: false });
          tile.style.cssText = `position:absolute;left:${x * tileSize - left}px;top:${y * tileSize - top}px`;
          shown.push(tile);
        }
      }
      this.tileArea.replaceChildren(...shown);
    }
  }

  /** What lies on a map: `element` is its picture, `draw` puts it in place. */
  class Part {
    constructor(options = {}) {
      this.options = { ...options };
      if (options.map) this.setMap(options.map);
    }
    addListener = (name, run) => event.addListener(this, name, run);
    getMap = () => this.map ?? null;
    setMap(map) {
      if (map === this.getMap()) return;
      this.map?.parts.delete(this);
      this.element?.remove();
      this.map = map;
      if (!map) return;
      this.element = this.create();
      map.parts.add(this);
      this.draw();
    }
    set(name, value) {
      this.options[name] = value;
      if (this.map) this.draw();
    }
  }

  class Marker extends Part {
    static MAX_ZINDEX = 1000000;
    getPosition = () => new LatLng(this.options.position);
    getIcon = () => this.options.icon;
    getTitle = () => this.options.title;
    getVisible = () => true;
    setPosition = position => this.set('position', position);
    setIcon = icon => this.set('icon', icon);

    create() {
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
      const { x, y } = this.map.place(position);
      const [image, text] = this.element.children;
      const { url, anchor, labelOrigin } = typeof icon === 'string' ? { url: icon } : icon;
      if (image.getAttribute('src') !== url) image.src = url;
      const foot = anchor ? `${-anchor.x}px ${-anchor.y}px` : '-50% -100%';
      image.style.cssText = `position:absolute;translate:${foot}`;
      text.textContent = label?.text ?? '';
      // Labels without a place of their own belong to pictures around the position, all others to vehicles above it.
      const [right, down] = labelOrigin ? [labelOrigin.x - 16, labelOrigin.y - 32] : [0, 0];
      const { color, fontSize, fontWeight } = label ?? {};
      Object.assign(text.style, { color, fontSize, fontWeight, position: 'absolute', whiteSpace: 'nowrap' });
      text.style.translate = `calc(${right}px - 50%) calc(${down}px - 50%)`;
      this.element.style.left = `${x}px`;
      this.element.style.top = `${y}px`;
    }
  }

  class Shape extends Part {
    create() {
      const shape = document.createElementNS('http://www.w3.org/2000/svg', 'path');
      const { strokeColor, strokeOpacity, strokeWeight, fillColor = 'none', fillOpacity = 1 } = this.options;
      const look = { stroke: strokeColor, 'stroke-opacity': strokeOpacity, 'stroke-width': strokeWeight };
      Object.entries({ ...look, fill: fillColor, 'fill-opacity': fillOpacity }).forEach(([name, value]) =>
        shape.setAttribute(name, value),
      );
      this.map.svg.append(shape);
      return shape;
    }
    draw() {
      const points = this.points().map(at => this.map.place(at));
      this.element.setAttribute('d', `M${points.map(({ x, y }) => `${x} ${y}`).join('L')}`);
    }
  }

  class Polyline extends Shape {
    constructor({ map, path, ...options }) {
      super(options);
      this.path = path.map(at => new LatLng(at));
      this.setMap(map);
    }
    points = () => this.path;
    getPath = () => ({
      getArray: () => this.path,
      getLength: () => this.path.length,
      setAt: (index, at) => {
        this.path[index] = at;
        if (this.map) this.draw();
      },
      push: at => {
        this.path.push(at);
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
    setRadius = radius => this.set('radius', radius);
    points() {
      const { lat, lng } = plain(this.options.center);
      const size = this.options.radius / earthRadius / radians;
      return Array.from({ length: 73 }, (_, i) => ({
        lat: lat + size * Math.cos(i * 5 * radians),
        lng: lng + (size * Math.sin(i * 5 * radians)) / Math.cos(lat * radians),
      }));
    }
  }

  class InfoWindow extends Part {
    open(map, anchor) {
      this.anchor = anchor;
      this.setMap(map);
    }
    close = () => this.setMap(null);

    create() {
      const element = document.createElement('div');
      element.style.cssText =
        'position:absolute;z-index:1;translate:-50% calc(-100% - 44px);width:max-content;max-width:300px;' +
        'padding:12px 36px 12px 12px;border-radius:8px;background:#fff;box-shadow:0 2px 7px #0005';
      const close = Object.assign(document.createElement('button'), { textContent: '×', ariaLabel: 'Close' });
      close.style.cssText = 'position:absolute;right:4px;top:4px;border:0;background:none;font-size:20px';
      close.onclick = this.close;
      element.append(close, this.options.content);
      this.map.markerArea.append(element);
      return element;
    }
    draw() {
      const { x, y } = this.map.place(this.anchor.getPosition());
      Object.assign(this.element.style, { left: `${x}px`, top: `${y}px` });
    }
  }

  /** Other code copies its methods, so they are ordinary properties. */
  function OverlayView() {}
  OverlayView.prototype = {
    setMap(map) {
      if (this.shownOn) this.onRemove();
      this.shownOn = map;
      if (map) setTimeout(() => this.onAdd());
    },
    getMap() {
      return this.shownOn;
    },
    getProjection() {
      return this.shownOn.projection;
    },
  };

  window.google = {
    maps: { event, LatLng, LatLngBounds, Point, Map: MapView, Marker, Polyline, Circle, InfoWindow, OverlayView },
  };
})();
