import { on_each_press } from '#ui_kit/double_click.ts';
import { isCustomGroup, leafItems } from '../document/item_kinds.ts';
import { isRasterGroup } from '../document/raster_group.ts';
import { FlipDirection, LevelDirection, type Selection } from '../document/selection.ts';
import { isVectorItem } from '../geometry/path_operations.ts';
import {
  flipSelectedItems,
  groupSelectedItems,
  moveSelectedItemsLevel,
  ungroupSelectedItems,
  uniteSelectedItems,
} from '../tools/selection_commands.ts';
import { switchTool } from '../tools/toolset.ts';
import { IconButton } from './icon_font.tsx';

type Test = (selection: Selection) => boolean;
type ItemAction = {
  icon: string;
  label: string;
  report: string;
  isShown?: Test;
  isEnabled?: Test;
  run: () => void;
  /** Wanted as often as it is pressed. */
  isStep?: boolean;
};

const areSeveral: Test = ({ items }) => items.length > 1;
const areSeveralPaths: Test = ({ items }) => items.length > 1 && leafItems(items).every(isVectorItem);
const isBitmap: Test = ({ subject }) => subject !== undefined && isRasterGroup(subject);
const isGroup: Test = ({ subject }) => subject !== undefined && isCustomGroup(subject);
const isGroupable: Test = (selection) => areSeveral(selection) || isGroup(selection);

const level = (direction: LevelDirection) => ({
  isEnabled: (selection: Selection) => selection.canMoveLevel(direction),
  run: () => moveSelectedItemsLevel(direction),
  isStep: true,
});
const flip = (direction: FlipDirection) => ({ run: () => flipSelectedItems(direction) });

// biome-ignore format: a table
const ACTIONS: ItemAction[] = [
  { icon: 'unite', label: 'unite', report: '多选合并', isShown: areSeveralPaths, isEnabled: (s) => s.canUnite, run: uniteSelectedItems },
  { icon: 'cut', label: 'cut', report: '多选裁剪', isShown: areSeveralPaths, isEnabled: (s) => s.canCut, run: () => switchTool('vectorCut') },
  { icon: 'clip', label: 'clip', report: '图片裁剪', isShown: isBitmap, run: () => switchTool('clipBitmap') },
  { icon: 'matting', label: 'matting', report: '魔棒抠图选择', isShown: isBitmap, run: () => switchTool('matting') },
  { icon: 'group', label: 'group', report: '编组次数', isShown: isGroupable, isEnabled: areSeveral, run: groupSelectedItems },
  { icon: 'ungroup', label: 'ungroup', report: '解组次数', isShown: isGroupable, isEnabled: isGroup, run: ungroupSelectedItems },
  { icon: 'to-front', label: 'moveUpOneLevel', report: '图层上移', ...level(LevelDirection.UP) },
  { icon: 'to-back', label: 'moveDownOneLevel', report: '图层下移', ...level(LevelDirection.DOWN) },
  { icon: 'flip-hori', label: 'horizontalFlip', report: '对称翻转', ...flip(FlipDirection.HORIZONTAL) },
  { icon: 'flip-vert', label: 'verticalFlip', report: '垂直翻转', ...flip(FlipDirection.VERTICAL) },
];

/** While a text is typed there is no selection; a press on a button ends the typing and selects the text. */
export function SelectedItemActions({ selection }: { selection: Selection | undefined }) {
  return (
    <div className="painter-actions">
      {ACTIONS.filter(({ isShown }) => !isShown || (selection && isShown(selection))).map((action) => (
        <IconButton
          key={action.label}
          iconType={`icon-${action.icon}`}
          label={action.label}
          report={`画板-${action.report}`}
          disabled={action.isEnabled && !(selection && action.isEnabled(selection))}
          {...(action.isStep ? on_each_press(action.run) : { onClick: action.run })}
        />
      ))}
    </div>
  );
}
