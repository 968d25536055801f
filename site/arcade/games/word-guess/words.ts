/** Words to guess, by length. */
export const WORDS = `
  apple beach candy cloud daisy eagle flute grape honey igloo lemon maple piano pizza robin scarf tiger whale zebra
  anchor autumn badger banana basket beaver bridge bubble button camera candle canyon carrot castle cheese cherry
  circus cookie dragon engine falcon flower forest frozen garden guitar hammer harbor icicle island jacket jungle
  kettle kitten ladder lizard meadow mitten monkey muffin orange parrot pencil pepper pillow planet pocket puzzle
  rabbit rocket silver spider winter
  airport amazing avocado balcony balloon bicycle biscuit blanket blossom cabbage captain caramel caravan cartoon
  chicken chimney compass concert costume cottage cricket crystal cupcake curtain diamond dolphin emerald feather
  firefly giraffe glacier gondola gorilla hamster harvest holiday iceberg journey kitchen ladybug lantern library
  lobster mailbox meadows monster mustard mystery octopus orchard ostrich pancake peacock penguin picture popcorn
  pumpkin pyramid rainbow sandbox shelter slipper snowman sparrow spinach sunbeam thunder toaster tractor trumpet
  unicorn village volcano weather whisper
  airplane backpack baseball blizzard broccoli building calendar campfire carnival chipmunk cinnamon computer
  cupboard dinosaur doughnut elephant flamingo football fountain goldfish hedgehog homework kangaroo keyboard
  lavender lemonade lollipop mountain mushroom necklace notebook painting sandwich scissors seahorse snowball
  snowfall squirrel starfish sunshine tortoise treasure triangle umbrella universe windmill
  adventure butterfly chocolate crocodile fireplace jellyfish pineapple snowflake telescope waterfall
  basketball helicopter lighthouse strawberry toothbrush watermelon
`
  .trim()
  .split(/\s+/)
