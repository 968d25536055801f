Arcade.register({
  id: 'racing-torvex',
  title: 'Racing Torvex',
  category: 'Sports',
  icon: '🏎️',
  color: '#d62828',
  description:
    '3D supercar racing: 6 tracks, 6 cars, online races, championships and time trials. Opens the full game.',
  controls: 'Opens the Racing Torvex game.',
  url: '/racing/',
})
