/** Milliseconds that the network has for an answer before the kept copy takes its place. */
const PATIENCE = 3000

type Wanted = {
  isPage: boolean
  ask(): Promise<Response>
  findKept(): Promise<Response | undefined>
}

/** Chooses between the network's answer and the kept copy, on a line that may be up but dead. */
export function makeLine() {
  let silent = false

  return async function choose({ isPage, ask, findKept }: Wanted): Promise<Response> {
    // Only a page tries a silent line again. A hundred scripts more would wait in vain, and block it for the next page.
    const known = silent && !isPage && (await findKept())
    if (known) return known

    const asked = ask()
    const heard = asked.then(async response => {
      silent = false
      // A line can also die half-way through an answer.
      await response.clone().arrayBuffer()
      return response
    })
    const waited = new Promise<'silence'>(done => setTimeout(done, PATIENCE, 'silence'))
    const answer = await Promise.race([heard.catch(() => undefined), waited])
    if (answer === 'silence') silent = true
    else if (answer && answer.status < 500) return answer
    return (await findKept()) ?? asked
  }
}
