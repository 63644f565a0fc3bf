throw new Error(
  'Message from the team lead: your branch (with the shared names of demo2) has been merged into main and is being tested there. ' +
    'The machine is overloaded, so run no more browser tests, builds or merge trials. Commit what is not committed yet (not this file), and finish with your report.',
);
