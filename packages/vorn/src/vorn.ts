import type { CompiledBlock, CompiledEntity } from './compile/compiled_entity.ts';
import { Compiler } from './compile/compiler.ts';
import { create_lint_rules, type LintRule } from './compile/lint.ts';
import type { XmlParser } from './compile/shadow_xml.ts';
import { ast_for_each, ce_without_cyclical_references, has_block_of_types } from './compile/tree.ts';
import { ConfigImpl, type PartialConfiguration } from './config.ts';
import { create_domain_function_error, type VornError } from './errors.ts';
import { create_event_bus, type EventBus } from './events.ts';
import type { Logger } from './logger.ts';
import { ResponderType } from './registration.ts';
import { Registry } from './registry.ts';
import { BROADCAST } from './run/hats.ts';
import { RunManager } from './run/run_manager.ts';
import { RuntimeData } from './run/runtime_data.ts';
import { RuntimeManagerFacade } from './run/runtime_manager_facade.ts';

export type VornOptions = {
  version: 1;
  logger: Logger;
  compiler_requirements: { dom_parser: XmlParser };
  configuration: PartialConfiguration;
};

export type VornUtil = ReturnType<Vorn['get_util']>;

export function new_vorn(options: VornOptions): Vorn {
  return new Vorn(options);
}

/** The runtime of programs made of blocks. */
export class Vorn {
  private readonly events = create_event_bus();
  private readonly config = new ConfigImpl(this.events.system.config_updated.immediate);
  private readonly registry = new Registry();
  private readonly compiler: Compiler;
  private readonly manager: RuntimeManagerFacade;
  private readonly data: RuntimeData;
  private lint_rules: readonly LintRule[] = [];

  constructor({ logger, compiler_requirements, configuration }: VornOptions) {
    this.config.set(configuration);
    this.compiler = new Compiler(compiler_requirements.dom_parser, (type) => this.registry.is_hat(type));
    const run_manager = new RunManager({
      registry: this.registry,
      config: this.config,
      events: this.events,
      logger,
      create_context: (thread) => ({
        runtime_manager: this.manager,
        find_hat: () => thread.entity.hats.find(({ running }) => running === thread)?.loaded.top,
        add_user_procedure_call_to_stack(procedure_name, _entity_id, args) {
          thread.call_next(procedure_name, args);
        },
      }),
    });
    this.manager = new RuntimeManagerFacade(run_manager, () => this.config.get().deterministic);
    this.data = new RuntimeData(run_manager);
  }

  set_config(partial: PartialConfiguration) {
    this.config.set(partial);
  }

  /** The runtime's own rules and blocks, to be loaded once. */
  basic_blocks() {
    return {
      load_linters: () => {
        this.lint_rules = create_lint_rules((type) => this.registry.is_hat(type));
      },
      load_domain_functions: () => register_own_actions(this.registry),
    };
  }

  get_compiler(): Compiler | { message: string } {
    return this.compiler;
  }

  /** The mistakes that the program's author should mend before a start. */
  lint(compiled_list: readonly CompiledEntity[], extra_rules: readonly LintRule[]): { errors: VornError[] } {
    const rules = [...this.lint_rules, ...extra_rules];
    return { errors: compiled_list.flatMap((entity) => rules.flatMap((rule) => rule(entity))) };
  }

  create_domain_function_error = create_domain_function_error;

  get_util() {
    return {
      block: {
        ast_for_each,
        has_block_of_types,
        is: { procedures_callreturn: (block: CompiledBlock) => /^procedures_(2_)?callreturn$/.test(block.type) },
      },
      misc: { ce_without_cyclical_references },
    };
  }

  get_registry(): Registry {
    return this.registry;
  }

  get_runtime_manager(): RuntimeManagerFacade {
    return this.manager;
  }

  get_runtime_data(): RuntimeData {
    return this.data;
  }

  get_event_bus(): EventBus {
    return this.events;
  }
}

function register_own_actions(registry: Registry) {
  const statefulness = { default_value: '', automatic_transitions: 'one_frame', use_sub_type: true } as const;
  registry.register_action_type({ namespace: '', id: BROADCAST, statefulness });
  registry.register_action_type({ namespace: '', id: 'running_group_activated' });
  registry.register({
    namespace: '',
    id: 'on_running_group_activated',
    respond: {
      to_action: { namespace: '', id: 'running_group_activated' },
      type: ResponderType.Action,
      async: false,
      entity_specific: false,
    },
  });
}
