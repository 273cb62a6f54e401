/*
 * Draws the list of small games and starts the one that is chosen. The screen redraws all items at
 * once when the unlocking, the golf data or the language changes; each item fetches its own
 * MiniGameNow and reports whether it can be played. From these answers the screen picks the one
 * item that gets the flag. A press checks the lock again, brings the hole and only then loads the
 * game mode.
 */
#include "features/minigames/screens/MiniGamesScreenController.h"

#include "core/events/Hear.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/describe/Enumeration.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/minigames/play/MiniGamePlay.h"
#include "features/minigames/service/RingRewards.h"
#include "ui/localization/LocManager.h"
#include "ui/views/FlowManager.h"

namespace Game {

static const ComponentClass<MiniGameListItem> miniGameListItemClass("MiniGameListItem");
static const ComponentClass<MiniGamesScreenController> miniGamesScreenClass("MiniGamesScreenController");

// True only if the game is open, doesn't rest and has shots left, so an item can be visible and
// still return false.
bool MiniGameListItem::show() {
    static constexpr const char* difficulties[] = {"easy-today", "medium-today", "hard-today"};
    const auto now = MiniGameNow::of(miniGame);
    node().setActive(now.has_value());
    if (!now) return false;
    const MiniGameShotType type = nextShotOf(now->shots);
    now->showLogo(*logo, type);
    titleLabel->setText(translate(now->texts, "play-title"));
    // The pause is asked for only if the game isn't locked, so the text about the lock wins. A
    // locked game therefore has an empty pause and its buttons stay pressable; the press is then
    // stopped in onPlayBtn().
    const std::string locked = matchesUntilOpen(now->feature()), pause = locked.empty() ? now->pause() : "";
    descriptionLabel->setText(!locked.empty()  ? locked
                              : !pause.empty() ? pause
                                               : translate("miniGameSelect", now->texts + ".desc"));
    courseLabel->setText(now->config.courseDefn.configItem->getName());
    const bool isClosed = !now->isOpen() || !pause.empty(), canPlay = !isClosed && now->shots.shotsRemaining() > 0;
    shotsBadge->setActive(canPlay);
    lock->setActive(isClosed);
    difficulty->setActive(now->difficulty && !isClosed);
    if (now->difficulty)
        difficultyLabel->setText(translate("miniGameSelect", entryFor(*now->difficulty, difficulties)));
    playFlag->setInteractable(pause.empty()), playButton->setInteractable(pause.empty());
    const int free = now->shots.freeShotsRemaining;
    // Free shots go first: 2 free and 3 paid ones give the text for 2 free shots. With none free,
    // the total is shown, here 3.
    shotsLabel->setText(free > 0 ? translate(now->texts, "play.description-free", {{"value", std::to_string(free)}})
                                 : toText(now->shots.shotsRemaining(), NumberFormat::Thousands));
    const auto rewards = now->rewards(type);
    // Rewards run from the innermost ring outwards, so this finds the innermost ring that has one.
    const auto best = std::ranges::find_if(rewards, [](auto& reward) { return reward.has_value(); });
    rewardsController->node().setActive(best != rewards.end());
    if (best != rewards.end()) rewardsController->updateData(**best);
    return canPlay;
}

// Exactly one of the two buttons is visible at a time, which is why show() sets both to the same
// interactable state.
void MiniGameListItem::markAsNext(bool isNext) {
    playFlag->node().setActive(isNext);
    playButton->node().setActive(!isNext);
}

void MiniGameListItem::onPlayBtn() {
    const auto now = MiniGameNow::of(miniGame);
    // The event may have gone since the list was drawn, and a locked game can still be pressed.
    if (!now || !passesSchool(now->feature())) return;
    const auto& mode = miniGame == MiniGames::LUCKY_SHOT ? luckyShotGameMode : miniGolfGameMode;
    now->bringHole(*downloadBar)
        .then(this, [&mode] { FlowManager::instance()->loadGameMode(mode); })
        .orTold();  // the player was told
}

void MiniGamesScreenController::describe(Fields<MiniGamesScreenController>& f) {
    f.inherit<MenuScreen>();
    f("miniGamesList", &MiniGamesScreenController::miniGamesList);
    f("nothingToday", &MiniGamesScreenController::nothingToday);
}

void MiniGamesScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                          const ViewData& restoreState) {
    showGames();
    hear<QSchoolUpdatedEvent>(this, [this](const QSchoolUpdatedEvent&) { showGames(); });
    hear<MiniGolfUserDataUpdatedEvent>(this, [this](const MiniGolfUserDataUpdatedEvent&) { showGames(); });
    if (auto* texts = LocManager::instance()) texts->onLocalizationUpdated.subscribe(this, [this] { showGames(); });
    MenuScreen::beginLoad(loadPromise, data, restoreState);
}

// The flag marks the first game with shots left, or else the first game.
void MiniGamesScreenController::showGames() {
    MiniGameListItem* next = nullptr;
    MiniGameListItem* first = nullptr;
    for (auto& game : miniGamesList) {
        // show() has to stand first in the condition: after a game has been found, the other items
        // must still be drawn.
        if (game->show() && !next) next = game.get();
        if (game->node().isActive() && !first) first = game.get();
    }
    // If no item is active, both pointers are null, no item gets the flag and the notice below
    // appears.
    for (auto& game : miniGamesList) game->markAsNext(game == (next ? next : first));
    nothingToday->setActive(!first);
}

}
