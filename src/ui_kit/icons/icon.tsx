import { ZuiIcon, type ZuiIconProps } from './zui_icon.tsx';

export type IconProps = Omit<ZuiIconProps, 'className' | 'autoRotate' | 'customStyles'> & {
  class_name?: string;
  auto_rotate?: boolean;
  custom_styles?: ZuiIconProps['customStyles'];
};

export const Icon = ({ class_name, auto_rotate, custom_styles, ...props }: IconProps) => (
  <ZuiIcon {...props} className={class_name} autoRotate={auto_rotate} customStyles={custom_styles} />
);
