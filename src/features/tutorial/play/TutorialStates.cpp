/*
 * Runs both ends of the tutorial: the opening texts over a camera film, and the closing screen
 * that presents the first match. The intro state owns the stage count, and its UI reads that count
 * on every entry and on exit, so the count must be changed before the UI is entered. The closing
 * screen fills its labels and pictures once, on entry, from the player, the bot's data and the
 * cached game data; what cannot be found leaves its label as it was. A tap there ends the state.
 */
#include "features/tutorial/play/TutorialStates.h"

#include "account/UserServiceApi.h"
#include "camera/sequences/AnimatorCameraSequence.h"
#include "core/AnalyticsServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/progression/FtueServiceApi.h"
#include "features/social/UserInfoManager.h"
#include "features/store/StoreUIUtil.h"
#include "models/GameDataServiceApi.h"
#include "presentation/audio/GameSoundManager.h"

namespace Game {

static const ComponentClass<TutorialIntroState> tutorialIntroStateClass("TutorialIntroState");
static const ComponentClass<TutorialIntroStateUI> tutorialIntroStateUIClass("TutorialIntroStateUI");
static const ComponentClass<TutorialEndState> tutorialEndStateClass("TutorialEndState");
static const ComponentClass<TutorialEndStateUI> tutorialEndStateUIClass("TutorialEndStateUI");

static constexpr int stageWithNewFilm = 3;
static constexpr int firstMatch = 1;  // of the head-to-head ones in the game data

// --- the first words

void TutorialIntroState::load() { makeUI<TutorialIntroStateUI>("TutorialIntroStateUI"); }

int TutorialIntroState::boxCount() const {
    // The count comes from the UI's own list, so a box added there lengthens the intro without a
    // change here. While there is no UI the count is 0.
    return stateUI ? static_cast<const TutorialIntroStateUI&>(*stateUI).boxCount() : 0;
}

void TutorialIntroState::onEnterState() {
    stage = 1;
    TappedState::onEnterState();
    film();
}

// A player who reads for longer than the film lasts looks from where it has ended.
void TutorialIntroState::film() {
    startCamera(cameraMgr->CreateSequence<AnimatorCameraSequence>("AnimatorCamera"), [] {});
}

void TutorialIntroState::onPress() {
    GameSoundManager::play(SoundClipTypes::click);
    // Raised before the UI is entered again, because the UI picks its box from it. With 4 boxes,
    // taps lead to stages 2, 3 and 4, and the next one makes it 5 and ends the state.
    if (++stage > boxCount()) return raiseDoneEvent();
    if (stage == stageWithNewFilm) {
        // The film of the first two boxes may still be running, so it is cancelled before the new
        // one starts.
        cancelCamera();
        film();
    }
    stateUI->enterState(*this);
}

static void report(const std::string& step) {
    AnalyticsUtils::post("ftue-step-complete", {{"WHAT", step}, {"MODE", "ftue"}});
}

void TutorialIntroStateUI::describe(Fields<TutorialIntroStateUI>& f) {
    f.inherit<BaseGameStateUI>();
    f("tutorialBoxes", &TutorialIntroStateUI::tutorialBoxes);
}

void TutorialIntroStateUI::onEnterState() {
    const int index = static_cast<TutorialIntroState&>(*gameState).currentStage() - 1;
    // The index counts from 0 while the stage counts from 1. The check keeps a stage without a box
    // from reading past the end of the list.
    if (index >= boxCount()) return;
    report("introScreen" + std::to_string(index));
    const Promise<> isClear = currentTutorialBox ? currentTutorialBox->hide() : Promise<>::resolved();
    // The step is raised when the callback is made, and the callback keeps its own copy. If a
    // quick tap enters stage 3 while the box of stage 1 is still hiding, the callback for stage 2
    // finds a higher step and does nothing.
    isClear.then(this, [this, index, number = ++step] {
        if (number != step) return;
        currentTutorialBox = tutorialBoxes[std::size_t(index)];
        currentTutorialBox->show();
    });
}

void TutorialIntroStateUI::onExitState() {
    ++step;
    if (currentTutorialBox) currentTutorialBox->hide();
    currentTutorialBox = nullptr;
    // The last tap leaves the stage one above the number of boxes. An exit at a lower stage means
    // the intro was left early, and no completion is reported.
    const bool hasSeenAll = static_cast<TutorialIntroState&>(*gameState).currentStage() > boxCount();
    if (hasSeenAll) report("introScreenComplete");
}

// --- the end

void TutorialEndState::load() { makeUI<TutorialEndStateUI>("TutorialEndStateUI"); }

void TutorialEndState::onPress() {
    GameSoundManager::play(SoundClipTypes::click);
    raiseDoneEvent();
}

void TutorialEndStateUI::describe(Fields<TutorialEndStateUI>& f) {
    f.inherit<BaseGameStateUI>();
    f("tutorialBox", &TutorialEndStateUI::tutorialBox);
    f("profilePic", &TutorialEndStateUI::profilePic);
    f("opponentProfilePic", &TutorialEndStateUI::opponentProfilePic);
    f("bagRewardImage", &TutorialEndStateUI::bagRewardImage);
    f("userName", &TutorialEndStateUI::userName);
    f("opponentName", &TutorialEndStateUI::opponentName);
    f("bagReward", &TutorialEndStateUI::bagReward);
    f("coinReward", &TutorialEndStateUI::coinReward), f("flagLabel", &TutorialEndStateUI::flagLabel);
}

void TutorialEndStateUI::onEnterState() {
    // The clip belongs to the box and is set before show(), so that it is there when the box
    // enters.
    tutorialBox->onEnterSFXClip = "Golf_UI_FTUE_Positive";
    tutorialBox->show();
    showPlayers();
    showRewards();
}

// If a picture does not come, the one that is there stays.
void TutorialEndStateUI::showPlayers() {
    opponentProfilePic->setFTUEBotUser().ifPossible();
    // Without the manager, or without data for the bot, the name label keeps its text.
    if (const auto* users = UserInfoManager::instance())
        if (auto opponent = users->getBotInfoIfIsBot(UserInfoManager::ftueBotUserId))
            opponentName->setText(opponent->first);
    const User& user = player();
    profilePic->setImageUrl(user.profilePicURL).ifPossible();
    userName->setText(user.username);
}

void TutorialEndStateUI::showRewards() {
    const std::string_view rewardId = FtueServiceApi::h2hFtueRewardId;
    // Takes what follows the last dot: "a.b.gold" would give "gold". An id without a dot is used
    // whole, because npos + 1 wraps round to 0. The result serves as both translation key and part
    // of the image path, so the two have to use the same names.
    const std::string bag(rewardId.substr(rewardId.rfind('.') + 1));
    bagReward->setText(translate("ftue", "end.reward-bag", {{"type", translate("bagType", bag)}}));
    bagRewardImage->setResourceImageDefaultOnFail("Images/bags/mysteryBag_" + bag);
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    const auto* match = gameData ? gameData->h2hConfig.get(firstMatch) : nullptr;
    // The bag is filled in by now. Only the coins and the fee need the match, and their labels
    // stay untouched without it.
    if (!match || !*match) return;
    const std::string coins = toText((*match)->getPurse(false), NumberFormat::Thousands);
    coinReward->setText(translate("ftue", "end.reward-coins", {{"value", coins}}));
    const CurrencyPrice fee{float((*match)->coinCost), CurrencyType::Virtual};
    // The button's text joins the word for play with the price of entry. The price comes with
    // marks of its own, which is why this label is told to read them.
    flagLabel->setText(translate("menu", "play") + " " + StoreUIUtil::priceOnButton(fee), Marks::Read);
}

}
