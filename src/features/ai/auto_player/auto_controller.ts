import { domain_error } from '#runtime/functions/domain_error.ts';
import { NO_ACTION } from '../blocks/auto_player_blocks.ts';
import type { MlModelManager } from '../models/ml_model_manager.ts';
import { most_probable, Network } from '../network/network.ts';
import { read_network, to_network_json } from '../network/network_json.ts';
import { type BestGeneration, NeuroEvolution, randomized } from './neuro_evolution.ts';
import { Recording } from './recording.ts';

/** In quick mode the last actor alive has so many ms left. */
const LAST_ACTOR_TIME = 1000;
const SCORES_SHOWN = 4;

export type LearningAlgorithm = 'evolution' | 'backPropagation';

/** How the learning is going, as the panel shows it. */
export type Progress = {
  model_name: string;
  algorithm: LearningAlgorithm;
  /** The generation that plays now, the last ones before it, and the best of all. */
  generation: number;
  scores: { generation: number; score: number; was_cut_short: boolean }[];
  best: BestGeneration;
  /** How often each action has been recorded, and how long the network has been trained. */
  action_counts: number[];
  total_iter_num: number;
};

/** What the controller needs of the editor. */
type AutoPlayerHost = {
  models: MlModelManager;
  is_quick_mode(): boolean;
  show_panel(progress: Progress): void;
  update_panel(progress: Progress): void;
  restart(): void;
  stop(): void;
  /** Makes a change of the project that is not worth a question when the project is closed. */
  without_marking(change: () => void): void;
};

/** The loaded model. It lasts from the user's start to the user's stop, through all restarts between. */
type Learning = Pick<Progress, 'model_name' | 'algorithm' | 'scores' | 'action_counts' | 'total_iter_num'> & {
  evolution: NeuroEvolution;
  /** The shape of all its networks. */
  shape: Network;
};

type Actor = { network: Network; features?: number[]; score?: number; is_dead: boolean };

/** One play of the game. */
type Run = {
  actors: Map<string, Actor>;
  ai_actor?: string;
  actions?: string[];
  recording?: Recording;
  recorded_scores: number;
  /** The model that the learning is saved into; without one nothing is learned, and the game does not restart. */
  target_model?: string;
  should_stop?: boolean;
  last_actor_timer?: ReturnType<typeof setTimeout>;
};

const new_run = (): Run => ({ actors: new Map(), recorded_scores: 0 });

/** Plays a game with networks, and improves them from one play to the next. */
export class AutoController {
  /** From the controller's first restart of the game until a stop. The blocks that set things up do nothing then. */
  is_auto_restart = false;
  private readonly host: AutoPlayerHost;
  private loaded: Learning | undefined;
  private run = new_run();
  /** The models that the program makes anew with each start: what they learn is gone with the next one. */
  private readonly remade_models = new Set<string>();

  constructor(host: AutoPlayerHost) {
    this.host = host;
  }

  /** A run begins. */
  reset() {
    this.run = new_run();
    if (this.is_auto_restart) return;
    this.loaded = undefined;
    this.remade_models.clear();
  }

  end_run({ is_restart }: { is_restart: boolean }) {
    clearTimeout(this.run.last_actor_timer);
    this.run = new_run();
    if (!is_restart) this.is_auto_restart = false;
  }

  // Setting up

  get has_actions() {
    return this.run.actions !== undefined;
  }

  init_model(model_id: string, sizes: number[]) {
    if (this.is_auto_restart) return;
    this.remade_models.add(model_id);
    this.save(model_id, randomized(new Network(sizes, 'sigmoid')), { generation_num: 1, total_iter_num: 0 });
  }

  /** The first of the entities is the AI actor, the others are its clones. */
  use_model(entity_ids: string[], model_id: string, algorithm: LearningAlgorithm) {
    if (this.run.ai_actor !== undefined) throw domain_error('auto_player_cant_set_ai_actor_repeatedly');
    this.run.ai_actor = entity_ids[0];
    if (!this.is_auto_restart) this.loaded = this.load(model_id, entity_ids.length, algorithm);
    for (const [index, id] of entity_ids.entries()) {
      const network = this.learning.evolution.networks[index];
      if (network) this.run.actors.set(id, { network, is_dead: false });
    }
  }

  private load(model_id: string, population: number, algorithm: LearningAlgorithm): Learning {
    const record = this.host.models.get_model(model_id);
    const network = read_network(record?.network ?? record?.content);
    if (!record || !network) throw domain_error('auto_player_can_not_find_model');
    const { name: model_name, generation_num, best_generation, total_iter_num = 0 } = record;
    const evolution = new NeuroEvolution(network, population, generation_num, best_generation);
    return { model_name, algorithm, evolution, shape: network, scores: [], action_counts: [], total_iter_num };
  }

  prepare_for_train_save_and_restart(algorithm: unknown, model_id: string) {
    const { algorithm: needed } = this.learning;
    if (algorithm !== needed) {
      throw domain_error(`auto_player_should_use_${needed === 'evolution' ? 'evolution' : 'back_propagation'}`);
    }
    this.run.target_model = model_id;
    if (!this.is_auto_restart) this.host.show_panel(this.progress);
  }

  set_actions(actions: string[]) {
    if (actions.length !== this.learning.shape.output_size) throw domain_error('auto_player_output_neuron_incorrect');
    this.run.actions = actions;
  }

  // Playing

  /** Only the AI actor and clones may use the blocks of a player. */
  check_ai_actor(entity_id: string, is_clone: boolean) {
    if (this.is_auto_restart || is_clone) return;
    if (this.run.ai_actor === undefined) throw domain_error('auto_player_havent_set_ai_actor');
    if (this.run.ai_actor !== entity_id) throw domain_error('auto_player_ai_actor_is_not_matched');
  }

  set_feature(features: number[], entity_id: string) {
    if (features.length !== this.learning.shape.input_size) throw domain_error('auto_player_input_neuron_incorrect');
    this.actor(entity_id).features = features;
  }

  make_decision(entity_id: string): string {
    const { network, features, actions } = this.situation_of(entity_id);
    return actions[most_probable(network.forward(features))] ?? NO_ACTION;
  }

  record_features_for_action(action: string, entity_id: string) {
    const { features, actions } = this.situation_of(entity_id);
    const class_index = actions.indexOf(action);
    if (class_index < 0) throw domain_error('auto_player_can_not_find_action_number');
    this.run.recording ??= new Recording(actions.indexOf(NO_ACTION));
    const kept = this.run.recording.record({ input: features, class_index }, performance.now());
    if (!kept) return;
    const { learning } = this;
    learning.action_counts = actions.map((_, i) => (learning.action_counts[i] ?? 0) + Number(i === kept.class_index));
    this.update_panel();
  }

  actor_is_dead = (entity_id: string) => this.actor(entity_id).is_dead;

  kill_actor(entity_id: string) {
    const actor = this.actor(entity_id);
    if (actor.is_dead) return;
    actor.is_dead = true;
    const alive = [...this.run.actors.values()].filter(({ is_dead }) => !is_dead).length;
    if (alive === 0 && this.learning.algorithm === 'backPropagation') this.learn_from_recording(actor.network);
    else if (alive === 1 && this.host.is_quick_mode()) {
      this.run.last_actor_timer = setTimeout(() => this.kill_all_actors(), LAST_ACTOR_TIME);
    }
  }

  /** The generation ends with the last score. */
  record_score(entity_id: string, score: number) {
    if (this.learning.algorithm !== 'evolution') return;
    this.actor(entity_id).score ??= score;
    if (++this.run.recorded_scores === this.run.actors.size) this.learn_from_scores();
  }

  /** The game ends as if all had lost; what was learned is saved, and it does not start again. */
  kill_all_actors_and_stop() {
    this.run.should_stop = true;
    this.kill_all_actors();
  }

  private kill_all_actors() {
    for (const id of this.run.actors.keys()) this.kill_actor(id);
  }

  // Learning

  private learn_from_scores() {
    const { learning, run } = this;
    const { evolution } = learning;
    const generation = evolution.generation_num;
    if (run.target_model !== undefined) {
      const genomes = [...run.actors.values()].map(({ network, score = 0 }) => ({ network, score }));
      const score = evolution.next_generation(genomes);
      const was_cut_short = this.host.is_quick_mode();
      learning.scores = [...learning.scores, { generation, score, was_cut_short }].slice(-SCORES_SHOWN);
      learning.total_iter_num = 0;
      this.save_learning(run.target_model, evolution.networks[0] ?? learning.shape);
    }
    this.restart_or_stop();
  }

  private learn_from_recording(network: Network) {
    const { target_model, recording } = this.run;
    if (target_model !== undefined) {
      this.learning.total_iter_num += recording?.train(network) ?? 0;
      this.save_learning(target_model, network);
    }
    this.restart_or_stop();
  }

  private restart_or_stop() {
    if (this.run.should_stop) this.host.stop();
    else if (this.run.target_model !== undefined) {
      this.host.restart();
      this.is_auto_restart = true;
    }
  }

  private save_learning(model_id: string, network: Network) {
    const { evolution, total_iter_num } = this.learning;
    const { generation_num, best_generation } = evolution;
    this.save(model_id, network, { generation_num, best_generation, total_iter_num });
    this.update_panel();
  }

  private save(model_id: string, network: Network, figures: Parameters<MlModelManager['set_model']>[1]) {
    const layer_info = { input: network.input_size, hiddens: network.sizes.slice(1, -1), output: network.output_size };
    // Bounds and labels are the classifier's; the record has them all the same.
    const unused = { max: [0], min: [0], output_value: [0, 0] };
    const store = () =>
      this.host.models.set_model(model_id, { network: to_network_json(network), layer_info, ...unused, ...figures });
    if (this.remade_models.has(model_id)) this.host.without_marking(store);
    else store();
  }

  private update_panel() {
    if (this.run.target_model !== undefined) this.host.update_panel(this.progress);
  }

  private get progress(): Progress {
    const { evolution, shape, ...shown } = this.learning;
    return { ...shown, generation: evolution.generation_num, best: evolution.best_generation };
  }

  private get learning() {
    if (!this.loaded) throw domain_error('auto_player_model_is_not_loaded');
    return this.loaded;
  }

  private actor(entity_id: string) {
    const actor = this.run.actors.get(entity_id);
    if (!actor) throw domain_error('auto_player_no_model_for_the_actor');
    return actor;
  }

  private situation_of(entity_id: string) {
    const { network, features } = this.actor(entity_id);
    const { actions } = this.run;
    if (!features) throw domain_error('auto_player_havent_set_features');
    if (!actions) throw domain_error('auto_player_havent_set_actions');
    return { network, features, actions };
  }
}
