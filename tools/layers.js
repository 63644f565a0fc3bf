import { dirname, relative, resolve, sep } from 'node:path';

// Lint rule for the layers of src/: screens → components → blocks → services → environments. A file can import from its
// own layer and from lower ones. Screens can also import what is shared within their area or application.

const lowerLayers = ['environments', 'services', 'blocks', 'components'];
const screenLayer = lowerLayers.length;
/** Folders in which each subfolder is an area of its own. Any other folder of screens is a single area. */
const foldersOfAreas = ['fleet', 'delar-application', 'fms', 'parent-app', 'shell'];

/** Files directly in a folder of areas, such as fleet/fleet.routes.ts, may import from all its areas. */
const connectsAreas = area => area.includes('.');
const isOpenToAllAreas = area => area.endsWith('/shared') || connectsAreas(area);

const sourceFolder = resolve(import.meta.dirname, '../src');
const menuFile = resolve(sourceFolder, 'app/menu');

/** Returns the layer of a file. Screens also have an area, or `isTopLevel` if the file is directly in src/app. */
function findLayer(file) {
  const [topFolder, ...path] = relative(sourceFolder, file).split(sep);
  if (topFolder === 'environments') return { layer: 0 };
  if (topFolder !== 'app') return undefined;
  const layer = lowerLayers.indexOf(path[0]);
  if (layer > 0) return { layer };
  const isTopLevel = path.length === 1;
  if (isTopLevel) return { layer: screenLayer, isTopLevel };
  const area = foldersOfAreas.includes(path[0]) ? path.slice(0, 2).join('/') : path[0];
  return { layer: screenLayer, area };
}

/** Returns the imported file without its extension, or `undefined` for a package. */
function resolveImport(importingFile, specifier) {
  if (specifier.startsWith('@app/')) return resolve(sourceFolder, 'app', specifier.slice(5));
  if (specifier.startsWith('@env/')) return resolve(sourceFolder, 'environments', specifier.slice(5));
  if (specifier.startsWith('.')) return resolve(dirname(importingFile), specifier);
  return undefined;
}

function findImportError(importing, imported) {
  if (imported.layer > importing.layer)
    return 'Import only from this layer or lower ones: screens → components → blocks → services → environments.';
  if (imported.isTopLevel) return "Screens can't import top-level files of src/app, except menu.ts.";
  const isOtherArea = importing.area && imported.area && importing.area !== imported.area;
  if (isOtherArea && !isOpenToAllAreas(imported.area) && !connectsAreas(importing.area))
    return "Screens can't import from another area. Move the code to a lower layer or a shared folder.";
  return undefined;
}

const layersRule = {
  meta: { type: 'problem', schema: [] },
  create(context) {
    const importing = findLayer(context.filename);
    const checkImport = node => {
      const specifier = node.source?.value;
      const file = typeof specifier === 'string' && resolveImport(context.filename, specifier);
      const imported = file && findLayer(file);
      if (!importing || !imported) return;
      // Top-level files may import everything. Everything may import the menu, which has no imports itself.
      if (importing.isTopLevel || file === menuFile) return;
      const message = findImportError(importing, imported);
      if (message) context.report({ node, message });
    };
    return {
      ImportDeclaration: checkImport,
      ImportExpression: checkImport,
      ExportNamedDeclaration: checkImport,
      ExportAllDeclaration: checkImport,
    };
  },
};

export default { rules: { layers: layersRule } };
