/** The words that fall, by length. Every stretch of lengths needs many first letters: no two falling words share one. */
export const WORDS = `
  ant bus cat dog egg fox gem hat ice jam key log map nut owl pie red sun toy van web
  aqua bird boat cake drum echo fern frog gold hill idea jump kite lamp leaf milk moon nest open palm quiz rain snow
  star tree unit vest wave wind yoga zoom
  apple brave bread cloud dance eagle flame grape green happy igloo juice koala lemon light magic night ocean piano
  quick river smile storm tiger uncle voice whale yacht zebra
  anchor bridge castle dragon engine forest garden harbor island jungle kitten lizard meadow nature orange pirate
  rocket silver tunnel violet window yellow zigzag
  amazing balloon captain dolphin evening freedom giraffe history iceberg journey kingdom lantern morning network
  octopus penguin quarter rainbow shelter thunder village weather
  airplane computer daylight elephant firework goldfish hospital keyboard mountain notebook sunshine umbrella
  yearbook zeppelin
  adventure butterfly chocolate discovery education fireplace gardening happiness invention jellyfish landscape
  moonlight nightfall orchestra pineapple quicksand raspberry snowflake telescope
  watermelon
`
  .trim()
  .split(/\s+/)
