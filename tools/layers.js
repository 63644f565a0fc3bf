import { dirname, relative, resolve, sep } from 'node:path';

/**
 * Keeps imports pointing down: screens → components → blocks → services → environments. Screens meet through
 * routes and the session, never through each other's files; what an area's screens share lies in the area's folder.
 */
const layers = ['environments', 'services', 'blocks', 'components'];
const screens = layers.length;
/** Folders whose own folders are the areas or screens. Other applications are one area, whose popups open each other. */
const groups = ['fleet', 'delar-application', 'fms', 'parent-app', 'shell'];
/** What several areas of one application share lies below them, and what binds them together above. */
const isOpen = area => area.endsWith('/shared') || area.includes('.');

const source = resolve(import.meta.dirname, '../src');
const menu = resolve(source, 'app/menu');

function place(file) {
  const [top, ...rest] = relative(source, file).split(sep);
  if (top === 'environments') return { layer: 0 };
  if (top !== 'app') return undefined;
  const layer = layers.indexOf(rest[0]);
  if (layer > 0) return { layer };
  const isShell = rest.length === 1;
  if (isShell) return { layer: screens, isShell };
  return { layer: screens, area: groups.includes(rest[0]) ? rest.slice(0, 2).join('/') : rest[0] };
}

function target(file, name) {
  if (name.startsWith('@app/')) return resolve(source, 'app', name.slice(5));
  if (name.startsWith('@env/')) return resolve(source, 'environments', name.slice(5));
  if (name.startsWith('.')) return resolve(dirname(file), name);
  return undefined;
}

const rule = {
  meta: { type: 'problem', schema: [] },
  create(context) {
    const from = place(context.filename);
    const check = node => {
      const name = node.source?.value;
      const file = typeof name === 'string' && target(context.filename, name);
      const to = file && place(file);
      // The menu table imports nothing itself, so everybody may read it.
      if (!from || !to || from.isShell || file === menu) return;
      if (to.layer > from.layer) context.report({ node, message: 'Imports only point down the layers.' });
      else if (to.isShell) context.report({ node, message: 'Screens do not import the shell.' });
      else if (from.area && to.area && from.area !== to.area && !isOpen(to.area) && !from.area.includes('.'))
        context.report({ node, message: "Screens do not import each other's files; move the shared part up." });
    };
    return {
      ImportDeclaration: check,
      ImportExpression: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
    };
  },
};

export default { rules: { layers: rule } };
