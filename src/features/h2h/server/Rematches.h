#pragma once
#include "features/h2h/server/Matchmaker.h"
#include "features/h2h/service/H2HTopic.h"

namespace Game {

// The ways out of a match: another one against the same opponent, if both want that, or elsewhere.
class Rematches {
public:
    Rematches(GameServer& server, Matchmaker& matchmaker) : server(server), matchmaker(matchmaker) {}

    // The player wants another match, and the other one hears of it.
    void ask(ServerCall& call, const std::string& matchId, const H2HEntrant& entrant);
    // For a client that has heard of no new match, and no longer wants one.
    void callOff(const std::string& userId);
    void leaveResults(const std::string& matchId, const std::string& userId);
    // The player goes elsewhere: to another match, or for good. Who is still playing gives up.
    void leaveMatches(const std::string& userId);
    void goOn(const std::string& matchId);  // does what is due after a match

private:
    H2HMatch& matchOf(const std::string& id) { return server.shared().change<H2HMatch>(id); }
    void playAgain(const std::string& matchId);
    void leaveMatch(const std::string& matchId, const std::string& userId);
    void say(const std::string& matchId, const H2HSide& side, const char* phrase);
    void tellOther(const std::string& matchId, const H2HSide& side, H2HOpponentRematchStatusMessage::Status status);

    GameServer& server;
    Matchmaker& matchmaker;
};

}
