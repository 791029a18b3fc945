import core from 'paper/dist/paper-core';

/** The painter's own scope of the drawing library. New items belong to no layer until they are added to one. */
export const paper = new core.PaperScope();
paper.settings.insertItems = false;
