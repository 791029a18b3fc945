import { Icon } from '#ui_kit/ui_kit_index.ts';
import { lab_text } from '../../ai_text.ts';
import { ModelType } from '../../lab_models/model_record.ts';

const types = [
  { model_type: ModelType.IMG, id: 'img_recognition', icon: '#iconicon_tupianshangchuan' },
  { model_type: ModelType.DATA, id: 'data_recognition', icon: '#iconicon_list' },
];

/** The first page of a saved model that is not one of data. Only those of data have pages of their own. */
export const AILabTypeChooser = ({ on_choose }: { on_choose(model_type: number): void }) => (
  <div className="ai-lab-choices types">
    {types.map(({ model_type, id, icon }) => (
      <button key={id} type="button" className="ai-lab-card" onClick={() => on_choose(model_type)}>
        <span>
          <Icon id={icon} size={64} />
        </span>
        <b>{lab_text(id)}</b>
        <small>{lab_text(`${id}_abstract`)}</small>
      </button>
    ))}
  </div>
);
