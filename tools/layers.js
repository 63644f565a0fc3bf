import { dirname, relative, resolve, sep } from 'node:path';

// Lint rule for the layers of src/: screens → components → blocks → services → environments. Files can import from
// their own layer and from lower ones. But screens can't import from other areas of the app, except for what is shared
// within their application.

/** The layers below the screens, from lowest to highest. A layer's index is its rank. */
const lowerLayers = ['environments', 'services', 'blocks', 'components'];
const screenRank = lowerLayers.length;
/** Folders whose subfolders are separate areas. Any other folder of screens is a single area. */
const foldersWithSeveralAreas = ['fleet', 'delar-application', 'fms', 'parent-app', 'shell'];

/**
 * Whether an "area" is really a file directly in a folder with several areas, such as fleet/fleet.routes.ts. These
 * files connect the areas, so they may import from any area. Areas may also import them, but only if the name has a
 * second dot, because imports leave out the extension.
 */
const connectsAreas = area => area.includes('.');
/**
 * Whether one area may import from another. Shared folders, such as fms/shared, are only open to areas of the same
 * application.
 */
const isOpenTo = (importingArea, importedArea) =>
  connectsAreas(importedArea) || importedArea === `${importingArea.split('/')[0]}/shared`;

const sourceFolder = resolve(import.meta.dirname, '../src');
const menuFile = resolve(sourceFolder, 'app/menu');

/**
 * Returns a file's layer as its `rank`, where 0 is the lowest. Screens also have an `area`, the part of the app they
 * belong to. Files directly in src/app have `isDirectlyInApp` instead. Returns `undefined` for files outside the
 * layers.
 */
function findLayer(file) {
  const [topFolder, ...path] = relative(sourceFolder, file).split(sep);
  if (topFolder === 'environments') return { rank: lowerLayers.indexOf('environments') };
  if (topFolder !== 'app') return undefined;

  const [folder, subfolder] = path;
  const isLowerLayer = lowerLayers.includes(folder);
  if (isLowerLayer) return { rank: lowerLayers.indexOf(folder) };

  const isDirectlyInApp = path.length === 1;
  if (isDirectlyInApp) return { rank: screenRank, isDirectlyInApp };
  const area = foldersWithSeveralAreas.includes(folder) ? `${folder}/${subfolder}` : folder;
  return { rank: screenRank, area };
}

/** Resolves an import to a file path, which may lack the extension. Returns `undefined` for packages. */
function resolveImport(importingFile, specifier) {
  if (specifier.startsWith('.')) return resolve(dirname(importingFile), specifier);
  const [alias, ...path] = specifier.split('/');
  if (alias === '@app') return resolve(sourceFolder, 'app', ...path);
  if (alias === '@env') return resolve(sourceFolder, 'environments', ...path);
  return undefined;
}

/** Returns an error message if the import isn't allowed. */
function findImportError(importingLayer, importedLayer) {
  // Files directly in src/app, such as app.routes.ts, may import everything.
  if (importingLayer.isDirectlyInApp) return undefined;
  if (importedLayer.rank > importingLayer.rank)
    return 'Import only from this layer or lower ones: screens → components → blocks → services → environments.';
  if (importedLayer.isDirectlyInApp) return "Screens can't import top-level files of src/app, except menu.ts.";

  const { area: importingArea } = importingLayer;
  const { area: importedArea } = importedLayer;
  const isOtherArea = importingArea && importedArea && importingArea !== importedArea;
  if (isOtherArea && !connectsAreas(importingArea) && !isOpenTo(importingArea, importedArea))
    return "Screens can't import from another area. Move the code to a lower layer or a shared folder.";
  return undefined;
}

const layersRule = {
  meta: { type: 'problem', schema: [] },
  create(context) {
    const importingLayer = findLayer(context.filename);
    if (!importingLayer) return {};

    const checkImport = node => {
      const specifier = node.source?.value;
      // Ignore exports without `from`, and imports with a computed path.
      if (typeof specifier !== 'string') return;

      const importedFile = resolveImport(context.filename, specifier);
      const isPackage = importedFile === undefined;
      // Every layer may import the menu, which has no imports itself.
      if (isPackage || importedFile === menuFile) return;

      const importedLayer = findLayer(importedFile);
      const message = importedLayer && findImportError(importingLayer, importedLayer);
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
