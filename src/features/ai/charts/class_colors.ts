/**
 * Gives each class index a colour, starting over after four.
 */
const CLASS_COLORS = ['#0057FF', '#FF9948', '#3DD1AE', '#FF4B4B'];

export const class_color = (class_index: number) => CLASS_COLORS[class_index % CLASS_COLORS.length] as string;
