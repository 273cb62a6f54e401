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

inline constexpr const char* screenUsage =
    "       render screen BLUEPRINT FILE.png|window [--size 1080x1920] [--language en] [--state NAME] [--seconds 1]\n"
    "       render live BLUEPRINT [--tap NAME|FIELD=TEXT ...] FILE.png [--size 1080x1920] [--language en] [--seconds "
    "1]\n"
    "       render round COURSE NUMBER FILE.png [--size 1080x1920] [--language en]\n"
    "       render tutorial FILE.png [--size 1080x1920] [--language en] [--film SECONDS]\n"
    "       render bags FILE.png [--size 1080x1920] [--language en]\n"
    "       render visit STEPS.txt FILE.png [--language en]\n"
    "       render measure [STEPS.txt ...] [en|de|ja ...] [1080x1920]\n"
    "       render home FILE.png [--size 1080x1920] [--language en]\n"
    "       render balls\n"
    "       render faces\n";
