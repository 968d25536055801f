/** What the computer's three strengths are called: beside a toolbar the second is "Medium", on a setup screen "Normal". */
export const MEDIUM_NAMES = ['Easy', 'Medium', 'Hard']
export const NORMAL_NAMES = ['Easy', 'Normal', 'Hard']
