/*
 * What people type where a real name is asked for. A word that is also a real first or last name anywhere (King, Butt,
 * Burger, Mario, Thanos) stays out: turning a person away is worse than letting a joke through. Words that lie on a
 * row of the keyboard stay out too: they have a message of their own.
 */

/** Words that are in no one's name, in lower case. */
export const NOT_NAMES = new Set(
  [
    // placeholders
    'test tester testing fake name firstname lastname username user player guest admin nobody someone anonymous anon',
    'unknown none nothing random',
    // mashes and filler
    'asd asdasd qwe zxc wasd abc xyz blah bla haha hehe',
    // slang
    'lol lmao rofl omg idk yolo bruh bro sus skibidi rizz sigma yeet noob gamer epic',
    // silly, rude and violent
    'poop poopy pee fart toilet ass fuck shit bitch crap damn penis boobs sex',
    'stupid idiot dumb loser ugly kill killer murder nazi',
    // things and food
    'pizza taco banana potato cheese cookie nugget noodle sandwich chicken computer phone table',
    // family and greetings
    'mom mommy dad daddy grandma grandpa brother sister hi hello hey bye yes no nope',
    // games and characters
    'tovimar kestrane minecraft fortnite pokemon pikachu batman superman spiderman shrek yoda gandalf goku',
    // creatures
    'dragon zombie vampire werewolf unicorn dinosaur monster goblin ogre demon mermaid',
    // titles
    'mr mrs miss mister sir dr professor',
  ].flatMap(words => words.split(' ')),
)

/** First and last names that are taken by someone everybody knows, in lower case. */
export const FAMOUS = new Set(
  [
    // people
    'taylor swift, elon musk, donald trump, joe biden, barack obama, albert einstein, michael jackson',
    'cristiano ronaldo, lionel messi, justin bieber, ariana grande, billie eilish, lebron james, mark zuckerberg',
    'adolf hitler, elvis presley, abraham lincoln, william shakespeare',
    // characters
    'harry potter, hermione granger, luke skywalker, darth vader, james bond, peter parker, bruce wayne, clark kent',
    'tony stark, mickey mouse, donald duck, bugs bunny, homer simpson, bart simpson, sherlock holmes, indiana jones',
    'jack sparrow, katniss everdeen, buzz lightyear, scooby doo, wednesday addams, willy wonka, santa claus',
    'peter pan, robin hood',
    // placeholders and jokes
    'john doe, jane doe, joe bloggs, max mustermann, joe mama, mike hawk, ben dover, hugh jass, seymour butts',
    // the site's owner, as players know him
    'tesmar tovimar',
  ].flatMap(names => names.split(', ')),
)
