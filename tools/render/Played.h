#pragma once
#include "Order.h"

// What the player sees while they play the hole: FILE-aim.png, -swing, -flight, -descent, -landing, -lineup and -putt.
// Then what they see from sand, rough and fairway (FILE-sand.png ...), and before putts of so many feet (-putt40).
void renderPlayed(const HoleOrder& order);

// The flight over the hole before play: FILE-00.png and so on, one for each second, and FILE-end.png; FILE-swing.png is
// what follows.
void renderFilm(const HoleOrder& order);

// The hole from above, with lines around all that counts (HoleLines): what a designer has drawn, and what balls feel.
void renderLines(const HoleOrder& order);

// Strips of ten pictures, FILE-0.png to FILE-9.png: birds leave their tree, and what a hole-in-one sets off.
void renderBirds(const HoleOrder& order);
void renderAce(const HoleOrder& order);

// The whole screen while a finger plays the hole: FILE-aim.png, -beyond, -swing, -flight, -result, -putt, -line and
// -sunk.
int renderRound(const std::vector<std::string>& words);

// Each step of a small game: FILE-list.png, -free, -aim, -swing, -flight and so on.
int renderMiniGame(const std::vector<std::string>& words);
