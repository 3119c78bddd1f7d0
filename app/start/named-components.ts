/*
 * Tells unplugin-vue-components which module to import for a component name that a template uses.
 * The table holds only path strings, and several names may lead to the same module.
 */
import type { ComponentResolver } from 'unplugin-vue-components'

const files = '@packages/tavlo-file-app/components'
const loans = '@packages/tavlo-xyloan-app/components'
const categories = '@packages/tavlo-dist-app/components/DictSelect.vue'

/** Components that every template can use by these names without an import. */
const named: Record<string, string> = {
  VanCheckboxGroup: '@kit/forms/CheckboxGroup.vue',
  VanField: '@kit/forms/field',
  VanTab: '@kit/pages/tab',
  TavloUpload: `${files}/ImageUpload.vue`,
  TavloUploadFile: `${files}/ImageUpload.vue`,
  TavloImageUpload: `${files}/ImageUpload.vue`,
  TavloImagePortrait: `${files}/ImagePortrait.vue`,
  TavloImageCover: `${files}/ImageCover.vue`,
  TavloImageIdcard: `${files}/ImageIdcard.vue`,
  TavloFileUpload: `${files}/FileUpload.vue`,
  TavloVerifyCode: `${files}/VerifyCode.vue`,
  TavloDictSelect: categories,
  TavloDistApp: categories,
  TavloFileXyloan: `${loans}/LoanPictures.vue`,
  Navbar: `${loans}/Navbar.vue`,
  MyFormItem: `${loans}/MyFormItem.vue`,
  MyInput: `${loans}/MyInput.vue`,
  MyRadioGroup: `${loans}/MyRadioGroup.vue`,
  MyRadio: `${loans}/MyRadio.vue`,
  Swipers: '@app/pages/home/Swipers.vue',
}

export const namedComponents: ComponentResolver = name => named[name] && { name: 'default', from: named[name] }
