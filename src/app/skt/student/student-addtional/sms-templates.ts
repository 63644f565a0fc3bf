/** Example messages to parents. Words such as "studentname" are placeholders. */
export const smsTemplates = [
  'Dear parentname, Greetings! studentname was absent today.',
  'Dear Parent, Your ward studentname school bus is about to arrive at your bus stop in few minutes.',
  'Dear Parent, Your ward studentname school bus has reached busstopname at eventtime.',
  'Dear parent, Your ward studentname school bus has started from busstopname at eventtime.',
  'Dear Parent, Your ward studentname school bus is started from school.',
  'Dear parentname, Greetings! studentname has crossed busstopname on eventtime.',
  'Dear parentname! Greetings studentname has been dropped at busstopname bus stop on eventtime.',
  'Dear parentname! Greetings studentname has reached the busstopname on eventtime.',
  'Dear parentname, Greetings! studentname has boarded the bus from busstopname on eventtime.',
  'Dear parentname, Greetings! studentname has left the bus from busstopname  on eventtime.',
  'Dear parentname! Greetings studentname has boarded the bus from busstopname bus stop on eventtime.',
  'Dear parentname! Greetings studentname has started from busstopname on eventtime.',
];
