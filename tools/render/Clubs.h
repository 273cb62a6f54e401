#pragma once
#include <string>

// Draws the pictures of all clubs in the game data, which cards and windows show, into the content's folder.
int renderClubs(const std::string& content);
