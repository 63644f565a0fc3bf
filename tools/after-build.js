// Makes the built app start faster on slow phones. Runs after the production build.
import { globSync, readFileSync, rmSync, writeFileSync } from 'node:fs';

// Tells Chromium to compile all functions while a file is loading, instead of compiling each one when it's first
// called. Other browsers ignore this comment.
const compileHint = '//# allFunctionsCalledOnLoad\n';
for (const file of globSync('dist/{main,chunk}-*.js')) writeFileSync(file, compileHint + readFileSync(file, 'utf8'));

// Add the login page's files to index.html, so that the browser loads them together with the app instead of after it.
const { outputs } = JSON.parse(readFileSync('dist/browser-stats.json', 'utf8'));
rmSync('dist/browser-stats.json');

const loginFiles = new Set();
const addFileAndImports = file => {
  if (!outputs[file] || loginFiles.has(file)) return;
  loginFiles.add(file);
  for (const { path, kind } of outputs[file].imports) if (kind === 'import-statement') addFileAndImports(path);
};
for (const source of ['src/app/shell/tabs-login/tabs-login.page.ts', 'src/app/shell/login/login.page.ts'])
  addFileAndImports(Object.keys(outputs).find(file => outputs[file].entryPoint === source));

// index.html already includes files with other names, such as main.js.
const chunks = JSON.stringify([...loginFiles].filter(file => file.startsWith('chunk-')));
const index = readFileSync('dist/index.html', 'utf8');
writeFileSync('dist/index.html', index.replace('const loginFiles = []', `const loginFiles = ${chunks}`));
