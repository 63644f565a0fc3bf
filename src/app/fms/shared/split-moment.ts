/** The day and the minute of "yyyy-MM-dd HH:mm:ss", for the fields of a form. Servers leave out what is not known. */
export const splitMoment = (text?: string | null) => [text?.slice(0, 10) ?? '', text?.slice(11, 16) ?? ''];
