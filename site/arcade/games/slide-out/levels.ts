/** Six rows each. A letter is a vehicle, "A" the red car; `par` is the fewest moves that free it. */
export type Level = { par: number; rows: string }

export const LEVELS: readonly Level[] = [
  { par: 3, rows: '.BB.CC DEFFGH DEAAGH .I...H .IJK.. ..JK..' },
  { par: 4, rows: 'BBB... ...CCC ..AADE FF..DE ..GHH. ..GIII' },
  { par: 5, rows: 'B.CC.D B.EEFD .AA.FD GGHIJJ KKHI.. ......' },
  { par: 6, rows: 'BBB... CD.EEE CDAAFG HH..FG IJKLL. IJK...' },
  { par: 7, rows: '.BB.CC .DEEFG .DAAFG .H.IIG .HJK.. ..JKLL' },
  { par: 8, rows: '.BBCCD ..E..D AAE.F. .GG.FH .I..FH .IJJKK' },
  { par: 8, rows: 'B.CC.D B.EEFD .AA.FD GGHIJJ KKHILL MMM...' },
  { par: 9, rows: '.BBCCC .DDD.. EFAAGH EF..GH IFJJKK I..LL.' },
  { par: 10, rows: '.BBCCC .DDDE. FGAAEH FG...H IGJJKK ILL.MM' },
  { par: 11, rows: '.BBCCC .DDDE. FGAAEH FG.IIH JGKKLL JMM...' },
  { par: 12, rows: 'B...CC BD..EF GDAAEF GHIJJF KHIL.. K.ILMM' },
  { par: 12, rows: 'BC..DD BCEEFG H.AAFG HIJKKG LIJM.. L.JMNN' },
  { par: 13, rows: '..BBCC ..DDEF G.AAEF G.HIIF J.HK.. J.HKLL' },
  { par: 13, rows: '.BBCC. DDEF.. AAEFGH IJJ.GH IK..GH IKLLMM' },
  { par: 14, rows: '.BCCDD .BEEFG H.AAFG H.IJJG K.IL.. K.ILMM' },
  { par: 15, rows: '.BCCDD .B..EF GHAAEF GHIJJF K.IL.. K.ILMM' },
  { par: 15, rows: '.BCCDD .BEEFG .HAAFG .HIJJG ..IK.. ..IKLL' },
  { par: 16, rows: 'BCDDEE BCFFGH BIAAGH .IJKKH ..JL.. ..JLMM' },
  { par: 17, rows: 'BCDDEE BCFFGH BIAAGH JIKLLH J.KM.. ..KMNN' },
  { par: 17, rows: 'BCDDEE BC..FG BHAAFG IHJKKG I.JL.. ..JLMM' },
]
