/** Examples, courses, guides and the tutorial. */
export function install_learning() {}
