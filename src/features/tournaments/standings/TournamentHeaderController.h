#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Label.h"
#include "models/TournamentConfig.h"

namespace Game {

// The head of the screens within a tournament: its picture and name, and how long it goes on.
class TournamentHeaderController : public Component {
public:
    // Resolves when the picture is there, or cannot be had. Without an address it is the tournament's own.
    Promise<> showTournament(std::shared_ptr<const TournamentConfigItem> tournament, const std::string& imageUrl = "");
    void countDown();                          // from now on, until the present stage ends
    void showStatus(const std::string& text);  // or none

    void created() override;
    static void describe(auto& f) {
        f("tournamentImage", &TournamentHeaderController::tournamentImage);
        f("title", &TournamentHeaderController::title);
        f("subField", &TournamentHeaderController::subField);
        f("status", &TournamentHeaderController::status);
    }

private:
    void updateTimer();
    Ref<WebImage> tournamentImage;
    Ref<Label> title, subField;
    Ref<Node> status;
    std::shared_ptr<const TournamentConfigItem> config;
    bool isCounting = false;
};

}
