#pragma once
#include <string>

// What the player sees while he plays the hole: FILE-aim.png, -swing, -flight, -descent, -landing, -lineup and -putt.
int renderPlayed(const std::string& course, int number, const std::string& file, int width, int height);

// Its flight before play: FILE-00.png and so on, one for each second, and FILE-end.png.
int renderFilm(const std::string& course, int number, const std::string& file, int width, int height);
