/** The day and the minute of "yyyy-MM-dd HH:mm:ss", for the fields of a form. */
export const splitMoment = (text: string) => [text.slice(0, 10), text.slice(11, 16)];
