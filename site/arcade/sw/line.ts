/** Milliseconds that the network has for an answer before the kept copy takes its place. */
const PATIENCE = 3000

/** Chooses between the network's answer and the kept copy, on a line that may be up but dead. */
export function makeLine() {
  let silent = false

  return async function choose(
    asked: Promise<Response>,
    findKept: () => Promise<Response | undefined>,
    isPage: boolean,
  ): Promise<Response> {
    const heard = asked.then(async response => {
      silent = false
      // A line can also die half-way through an answer.
      await response.clone().arrayBuffer()
      return response
    })
    // A page tries the line anew; what belongs to it doesn't wait a second time.
    const patience = silent && !isPage ? 0 : PATIENCE
    const waited = new Promise<'silence'>(done => setTimeout(done, patience, 'silence'))
    const answer = await Promise.race([heard.catch(() => undefined), waited])
    if (answer === 'silence') silent = true
    else if (answer && answer.status < 500) return answer
    return (await findKept()) ?? asked
  }
}
