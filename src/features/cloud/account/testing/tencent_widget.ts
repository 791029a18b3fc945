/** Stands in for the vendor's widget class: once shown, it ends with this result. */
export const tencent_widget = (result: object) =>
  class {
    show: () => void;
    constructor(_appid: string, on_result: (result: object) => void) {
      this.show = () => on_result(result);
    }
  };
