import type { ComponentPublicInstance, SetupContext, VNode } from 'vue'
import { Tab } from 'vant/es'
import { cloneVNode, getCurrentInstance } from 'vue'
import 'vant/es/tab/style/index'

interface Own extends ComponentPublicInstance { renderTitle: (onClick: unknown) => VNode }

const { setup } = Tab as unknown as { setup: (props: object, context: SetupContext) => unknown }

/** `<van-tab>`. In a bare strip of tabs Vant's own names a panel that is not there, which misleads those who have the screen read to them. */
export default {
  ...Tab,
  setup(props: object, context: SetupContext) {
    const render = setup(props, context)
    const own = getCurrentInstance()!.proxy as Own
    const { renderTitle } = own
    if (!context.slots.default)
      own.renderTitle = onClick => cloneVNode(renderTitle(onClick), { controls: undefined })
    return render
  },
} as typeof Tab
