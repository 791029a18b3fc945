import { get_intl } from '#app/i18n/intl.ts';
import type { Category } from '#blocks/toolbox/category.ts';

declare module '#document/project_document.ts' {
  interface ToolboxSwitches {
    ai_lab: boolean;
    block_ai_game: boolean;
    block_ai_classification: boolean;
  }
}

/** Older projects have both switches or none. */
const family: Category['family'] = { message: 'ai', switches: ['block_ai_classification', 'block_ai_game'] };

function example(...names: string[]) {
  const text = (name: string) => get_intl().formatMessage({ id: `ai_lab/default_${name}` });
  return { id: '1', ...Object.fromEntries([...names, 'model_name'].map((name) => [name, text(name)])) };
}

export const ai_categories: Record<string, Category> = {
  ai_lab: {
    report: '分类AI',
    message: 'ai_lab',
    colour: 'AI_HUE',
    icon: 'iconicon_ai',
    flyout: 'AILAB',
    shown_by: 'ai_lab',
    place: 80,
    help_page: 'cr6yy2',
    removal_report: 'AI2.0',
    not_shareable: true,
    blocks: [],
    made_blocks: {
      ai_lab_predict_classification: () => example('feature_name'),
      ai_lab_predict_confidence: () => example('feature_name'),
      ai_lab_classify: () => example('class_name'),
      ai_lab_add_data: () => example('class_name', 'feature_name'),
    },
  },
  ai_game: {
    report: 'GAMEAI',
    message: 'ai_game',
    colour: 'AI_HUE',
    icon: 'iconGAMEAI',
    flyout: 'AIGAME',
    shown_by: 'block_ai_game',
    place: 90,
    help_page: 'cr4koz',
    not_searched: true,
    family,
    blocks: [
      ['auto_player_on_ai_ready', 'auto_player_run_game_ai', 'auto_player_actor_die', 'auto_player_actor_is_dead'],
      [
        'auto_player_init_new_model',
        'auto_player_use_model_supervised',
        'auto_player_use_model_unsupervised',
        'auto_player_train_save_restart',
      ],
      [
        'auto_player_set_feature',
        'auto_player_set_action',
        'auto_player_make_decision',
        'auto_player_record_features_for_action',
        'auto_player_record_score_and_delete_actor',
      ],
    ],
    not_in_scenes: true,
  },
  ai: {
    report: 'AI',
    message: 'ai',
    colour: 'AI_HUE',
    icon: 'iconicon_ai1',
    flyout: 'AI',
    shown_by: 'block_ai_classification',
    place: 170,
    not_searched: true,
    family,
    is_retired: true,
    blocks: [
      [
        'get_excel',
        'set_input_tensor',
        'set_output_tensor',
        'set_layer',
        'ml_train',
        'ml_predict',
        'ml_result',
        'ml_probability',
      ],
    ],
    scene_blocks: [],
  },
};

export const ai_help = {
  ai_lab_predict_classification: '用训练好的模型，预测输入的数据属于哪个分类',
  ai_lab_predict_confidence: '获取模型对预测出的分类有多大把握，从 0 到 100',
  ai_lab_classify: '表示模型的一个分类，可以用来和预测出的分类比较',
  ai_lab_add_data: '给模型的指定分类添加一条训练数据',
  auto_player_on_ai_ready: '事件的开端：当 AI 准备好时触发后续指令',
  auto_player_run_game_ai: '让 AI 开始玩这个游戏',
  auto_player_actor_die: '告诉 AI 角色已经失败',
  auto_player_actor_is_dead: '布尔类积木，判断角色是否已经失败',
  auto_player_init_new_model: '将指定的 AI 模型变回还没有学习过的样子，并设置它的结构',
  auto_player_use_model_supervised: '使用模仿玩家操作学习的 AI 模型',
  auto_player_use_model_unsupervised: '使用自己不断尝试来学习的 AI 模型',
  auto_player_train_save_restart: '训练并保存 AI 模型，然后重新开始游戏',
  auto_player_set_feature: '告诉 AI 做决策时需要观察的数据，也就是特征',
  auto_player_set_action: '告诉 AI 可以选择哪些行为，定义好的函数都可以当作行为',
  auto_player_make_decision: '让 AI 根据特征选择一个行为并执行',
  auto_player_record_features_for_action: '记录玩家做出指定行为时的特征，供 AI 学习',
  auto_player_record_score_and_delete_actor: '记录角色的得分，然后删除这个角色',
};
