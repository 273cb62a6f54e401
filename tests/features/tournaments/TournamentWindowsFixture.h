/*
 * Shows tournament windows over a service held in memory, so that a test can arrange the data,
 * open a window, and read or press what appears. The constructor registers the player and the
 * service and puts one running, already entered tournament into the schedule. Tests change these
 * shared objects first and then call show, because the windows ask the service for their data.
 * Afterwards named, has and press find elements in the interface by the names of their nodes.
 */
#pragma once
#include "TournamentsByHand.h"
#include "features/social/UserInfoManager.h"
#include "models/User.h"
#include "ui/views/ViewFixture.h"

namespace Game {

// The windows of a tournament over a service that the test fills. It is "open", with nine holes of par 4, and the
// player is "ada".
struct TournamentWindowsFixture : ViewFixture {
    std::shared_ptr<OnePlayer> player = std::make_shared<OnePlayer>();
    std::shared_ptr<TournamentsByHand> tournaments = std::make_shared<TournamentsByHand>();
    std::shared_ptr<TournamentInfo> open = std::make_shared<TournamentInfo>();

    TournamentWindowsFixture() {
        player->user->id = "ada";
        player->user->clientSettings = std::make_shared<GlobalSettings>();
        player->user->globalProgress = std::make_shared<GlobalProgress>();
        auto& services = managers.add<ServiceLocator>();
        services.registerService<UserServiceApi>(player);
        services.registerService<TournamentServiceApi>(tournaments);
        auto& users = managers.add<UserInfoManager>();
        // Name and id are the same word, so a test can look in the texts for what it gave to row.
        for (const char* id : {"ada", "bob", "cyd", "dan", "eve"})
            users.addSocialInfoOverride(id, {.userId = id, .name = id, .imageUrl = UserInfoManager::UNKNOWN_IMAGE});
        open->id = "open";
        open->config = std::make_shared<TournamentConfigItem>();
        // It began an hour ago and has five hours to go, so it counts as running.
        open->config->stages = {{.startTime = TimeUtil::now() - 1h, .endTime = TimeUtil::now() + 5h}};
        open->config->divisions.resize(1);
        // The division has to be there already, since addHoles writes into divisions[0].
        addHoles(9);
        tournaments->schedule.push_back(open);
        tournaments->player.activeEntries["open"] = {.tournamentId = "open", .tournamentInstanceId = "open-1"};
    }
    // Adds holes but no times: those are in config->stages, which has one stage until a test adds
    // another. The holes count from 1, so 9 gives 1 to 9.
    TournamentConfigItem::DivisionStageConfig& addHoles(int holes) {  // of one more stage
        auto& stage = open->config->divisions[0].stages.emplace_back();
        for (int i = 0; i < holes; ++i) stage.holeInfo.push_back({.course = "heron", .hole = i + 1, .par = 4});
        return stage;
    }
    TournamentEntry& entry() { return tournaments->player.activeEntries["open"]; }
    // A row that is not final stands after hole 4 of 9.
    static TournamentLeaderboard::Entry row(const char* user, int rank, int score, bool isFinal = true) {
        return {.userId = user, .rank = rank, .parScore = score, .thruHole = isFinal ? 9 : 4, .roundFinal = isFinal};
    }
    // Zero strokes mean a hole not yet played: {4, 0} gives one completed hole and one open one.
    static MatchScorecard::PlayerScorecard card(const std::vector<int>& strokes) {
        MatchScorecard::PlayerScorecard scores;
        for (int each : strokes)
            scores.holeScores.push_back({.strokes = each, .tiebreaker = 100, .holeCompleted = each > 0});
        return scores;
    }

    // A view that fails to load doesn't end the test here. What comes back is whatever the popups
    // layer shows after the wait, so look at it before use.
    UIView* show(const char* path, ViewData data) {
        ui.loadViewIntoLayer(path, LayerType::Popups, data).catchError([](const Failure&) { return Ref<UIView>(); });
        run(1.5);
        return ui.getUILayer(LayerType::Popups)->getCurrentView();
    }
    // All that can be read there, row by row as it stands in the blueprint.
    static std::string textsIn(const Node& node) {
        // Empty labels are left out: "A", "" and "B" read "A|B|".
        std::string all;
        for (Label* label : node.findAllBelow<Label>())
            if (!label->isEmpty()) all += label->text() + "|";
        return all;
    }
    Node& named(std::string_view name) {  // the first of it that is there
        for (Element* each : interface.findAllBelow<Element>())
            if (each->node().name() == name) return each->node();
        throw std::runtime_error("There is no " + std::string(name));
    }
    bool has(std::string_view name) {
        return std::ranges::any_of(interface.findAllBelow<Element>(),
                                   [&](Element* each) { return each->node().name() == name; });
    }
    // The tap goes to a place on the screen, so the layout must be up to date before the centre is
    // read.
    void press(std::string_view name) {
        Canvas& screen = *interface.get<Canvas>();
        screen.layOutNow();
        tap(screen.toPixels(Element::of(named(name))->worldRect().center()));
        run(1);
    }
};

}
