#pragma once
#include <string>
#include <vector>

// A blueprint in a picture, or in a window that loads it again whenever a file of the content changes.
int renderScreen(const std::vector<std::string>& words);

inline constexpr const char* screenUsage =
    "       render screen BLUEPRINT FILE.png|window [--size 1080x1920] [--language en] [--state NAME] [--seconds 1]\n";
