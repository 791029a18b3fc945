import { expect, test } from 'vitest';
import { type ListAction, update_list_by_action } from './index.ts';

test.each<[ListAction, unknown[]]>([
  [{ action: 'append', value: null }, [1, 2, 3, Number.NaN]],
  [{ action: 'unshift', value: 9 }, [9, 1, 2, 3]],
  [{ action: 'insert', value: 9, nth: 2 }, [1, 9, 2, 3]],
  [{ action: 'insert', value: 9, nth: 'last' }, [1, 2, 3]],
  [{ action: 'delete', nth: 5 }, [1, 2, 3]],
  [{ action: 'delete', nth: 'last' }, [1, 2]],
  [{ action: 'delete', nth: 'all' }, []],
  [{ action: 'replace', value: 9, nth: 5 }, [1, 2, 3, 9]],
  [{ action: 'replace', value: 9, nth: 'all' }, [1, 2, 3]],
])('%j makes %j of 1, 2, 3', (action, changed) => {
  const list = [1, 2, 3];
  update_list_by_action(list, action);
  expect(list).toEqual(changed);
});
