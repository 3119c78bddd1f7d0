/*
 * Converts between the four category fields of goods and the shorter Category, in both directions.
 * The two functions mirror each other, so a field added to one must be added to the other.
 */
import type { Goods } from '../../goods'

export interface Category { parentId: string, parentName: string, dictId: string, dictName: string }

/**
 * "Categoty" is how Goods spells these fields; another spelling here would not compile.
 */
type Categorised = Pick<
  Goods,
  'parentProductCategotyId' | 'parentProductCategotyName' | 'productCategoryId' | 'productCategoryName'
>

/**
 * Null gives four empty strings.
 */
export function categoryOf(item: Categorised | null): Category {
  return {
    parentId: item?.parentProductCategotyId ?? '',
    parentName: item?.parentProductCategotyName ?? '',
    dictId: item?.productCategoryId ?? '',
    dictName: item?.productCategoryName ?? '',
  }
}

export function categoryFields({ parentId, parentName, dictId, dictName }: Category): Categorised {
  return {
    parentProductCategotyId: parentId,
    parentProductCategotyName: parentName,
    productCategoryId: dictId,
    productCategoryName: dictName,
  }
}
