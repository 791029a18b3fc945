import { useEffect, useRef } from 'react';
import type { StageType } from '#document/stage_size.ts';
import { ResizeKind, resize_stage_column } from './stage_column.ts';

/** Keeps the stage as large as the window, its shape and the user want it. */
export function useStageColumn(stage_type: StageType, full_screen: boolean) {
  const shown_type = useRef(stage_type);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the column reads them itself
  useEffect(() => {
    const is_reshaped = shown_type.current !== stage_type;
    shown_type.current = stage_type;
    resize_stage_column(is_reshaped ? ResizeKind.STAGE_TYPE_CHANGE : ResizeKind.AUTO);
  }, [stage_type, full_screen]);
  useEffect(() => {
    const fit = () => resize_stage_column(ResizeKind.AUTO);
    window.addEventListener('resize', fit);
    return () => window.removeEventListener('resize', fit);
  }, []);
}
