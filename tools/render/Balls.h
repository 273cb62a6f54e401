#pragma once
#include <string>

// Draws the small pictures of all ball designs, which lists and panels show, from their models into the content's
// folder.
int renderBalls(const std::string& content);
