#pragma once
#include <string>
#include <vector>

// A blueprint in a picture, or in a window that loads it again whenever a file of the content changes.
int renderScreen(const std::vector<std::string>& words);
// A view at work: in the whole game, with a server of its own and what its feature opens it with
// (ui/views/ViewExample.h).
int renderLive(const std::vector<std::string>& words);
// The first minutes of a new player, who makes each mistake once; or a film of one who makes none.
int renderTutorial(const std::vector<std::string>& words);
// The first bags of a new player.
int renderBags(const std::vector<std::string>& words);
int renderHome(const std::vector<std::string>& words);
int renderTournament(const std::vector<std::string>& words);  // a hole of a round
int renderVisit(const std::vector<std::string>& words);       // the steps of a file, in three shapes
int renderMeasured(const std::vector<std::string>& words);    // what can't be read or tapped on the way of such visits

extern const char* const screenUsage;  // of all pictures
