// The features that join the game when it starts, a line each; FeatureStart.h says how. Who needs another one's service
// or manager at once, and not only later on, stands behind it; else the order means nothing, and a new line goes
// anywhere. When two people add theirs at the same place, git keeps both.
FEATURE(clubs)
FEATURE(equipment)
FEATURE(matches)
FEATURE(h2h)
FEATURE(leaderboards)
FEATURE(minigames)
FEATURE(news)
FEATURE(progression)
FEATURE(store)
FEATURE(social)
FEATURE(tournaments)
