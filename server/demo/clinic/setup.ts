import { setup } from '../../setup'

export default setup({
  config: { outpatient_style: '1', prescription_disease: 1 },
})
