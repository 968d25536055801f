import { expect, test } from 'vitest'
import { html, raw } from './html'

test('texts are escaped, markup, lists and absent parts go in as they should', () => {
  const name = `<img src=x onerror="a('&')">`
  const rows = ['a<', 'b'].map(row => html`<li>${row}</li>`)
  expect(html`<b title="${name}">${0}${false}${undefined}${raw('<i></i>')}</b>${rows}`.markup).toBe(
    '<b title="&lt;img src=x onerror=&quot;a(&#39;&amp;&#39;)&quot;&gt;">0<i></i></b><li>a&lt;</li><li>b</li>',
  )
})
