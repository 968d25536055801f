/** The colours and the kind of each landscape. */

export type ThemeName = 'grass' | 'cave' | 'sky' | 'desert' | 'ice' | 'castle'

export type Theme = {
  /** Top and bottom of the background. */
  sky: [string, string]
  /** The two parallax layers. */
  far: string
  mid: string
  deco: 'hills' | 'cave' | 'clouds' | 'dunes' | 'peaks' | 'castle'
  /** Surface of open ground, and its lower edge. */
  top: string
  top2: string
  /** Ground, and its speckles or mortar. */
  dirt: string
  dirt2: string
  block: string
  plank: string
  /** The view darkens away from the hero. */
  dark?: true
  /** Ground, ledges and platforms are clouds. */
  cloud?: true
  /** Slippery. */
  ice?: true
}

export const THEMES: Record<ThemeName, Theme> = {
  grass: {
    sky: ['#62bdfb', '#d2f2ff'],
    far: '#9fd6a6',
    mid: '#5aa866',
    deco: 'hills',
    top: '#5fd35a',
    top2: '#3fae3f',
    dirt: '#9a6a3c',
    dirt2: '#7d5330',
    block: '#c97b45',
    plank: '#b77b42',
  },
  cave: {
    sky: ['#0d0a16', '#271c38'],
    far: '#1e1630',
    mid: '#2e2446',
    deco: 'cave',
    top: '#7d6aa2',
    top2: '#5d4d80',
    dirt: '#3b2f52',
    dirt2: '#2c2340',
    block: '#8a6a9e',
    plank: '#6c5a8a',
    dark: true,
  },
  sky: {
    sky: ['#4a78de', '#f8c8e2'],
    far: '#ffffff',
    mid: '#ffe6f3',
    deco: 'clouds',
    top: '#ffffff',
    top2: '#e6edff',
    dirt: '#eef2ff',
    dirt2: '#d4ddf6',
    block: '#e7a94a',
    plank: '#ffffff',
    cloud: true,
  },
  desert: {
    sky: ['#ffa960', '#ffeab2'],
    far: '#eba862',
    mid: '#d38644',
    deco: 'dunes',
    top: '#f5d47e',
    top2: '#e5bb5e',
    dirt: '#dfa45a',
    dirt2: '#c78a44',
    block: '#c4643a',
    plank: '#a86a3a',
  },
  ice: {
    sky: ['#94bdfc', '#eef8ff'],
    far: '#c6dafc',
    mid: '#9dbde9',
    deco: 'peaks',
    top: '#f2fdff',
    top2: '#cdefff',
    dirt: '#8cc4e6',
    dirt2: '#6aa5cf',
    block: '#6fa9d9',
    plank: '#a9d8f2',
    ice: true,
  },
  castle: {
    sky: ['#160a12', '#4a1b24'],
    far: '#2a1420',
    mid: '#3a1c28',
    deco: 'castle',
    top: '#948a9a',
    top2: '#6e6577',
    dirt: '#5a5062',
    dirt2: '#463e4d',
    block: '#7a6a80',
    plank: '#6a4a3a',
    dark: true,
  },
}
