/** The given names as the text of a class attribute. */
export const class_names = (...names: (string | false | null | undefined)[]) => names.filter(Boolean).join(' ');
