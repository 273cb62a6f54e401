/*
 * Asks whether to give up a match and names the stake that is lost by it. ask() puts the stake and
 * the texts into one record, opens the window with it and turns the pressed button into a yes or
 * no. While the window loads, beginLoad() finds the same record again in modalData and writes the
 * price. The stake is optional all the way, so the question can also be asked when none is known.
 */
#include "features/h2h/match/ForfeitModalController.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/store/StoreUIUtil.h"
#include "models/User.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<ForfeitModalController> forfeitModalClass("ForfeitModalController");

void ForfeitModalController::describe(Fields<ForfeitModalController>& f) {
    f.inherit<GenericModalController>();
    f("loss", &ForfeitModalController::loss);
    f("itemText", &ForfeitModalController::itemText);
}

// What the player has paid, as the server holds it.
static std::optional<CurrencyPrice> stakeIn(const H2HMatchSession& match) {
    const User& user = player();
    if (!user.h2hUserData->activeMatch || !match.h2hConfig) return std::nullopt;
    const int stake = user.h2hUserData->activeMatch->escrow;
    // The currency follows from the amount: with a sponsorshipCost of 3, an escrow of 3 is shown
    // as tickets, and one of 500 as coins.
    const bool isTicket = stake == match.h2hConfig->sponsorshipCost;
    return CurrencyPrice{float(stake), isTicket ? CurrencyType::SponsorshipTicketsH2H : CurrencyType::Virtual};
}

Promise<bool> ForfeitModalController::ask(const H2HMatchSession& match, LayerType layer) {
    auto question = std::make_shared<ForfeitModalData>(stakeIn(match), translate("common", "alert"),
                                                       translate("game", "alert.forfeit"), true,
                                                       SoundClipTypes::popupEnterNegative);
    question->addButton("CANCEL", translate("tournaments", "keep-playing"));
    question->addButton("FORFEIT", translate("common", "forfeit"));
    const UIManager::Answer answer;
    question->alertPromise = answer;
    loadWindow(forfeitModal.on(layer), question).catchError(UIManager::instance(), [answer](const Failure&) {
        // A window that can't be loaded counts as an answer without a button, so the caller gets
        // false and the match goes on.
        answer.resolveIfPending();
    });
    // Compares the button's id, not its translated label. "CANCEL" and an empty answer both give
    // false.
    return answer.then([](const std::optional<std::string>& pressed) { return pressed == "FORFEIT"; });
}

void ForfeitModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                       const ViewData& restoreState) {
    // Goes first, because modalData, read below, belongs to the base class.
    GenericModalController::beginLoad(loadPromise, data, restoreState);
    constexpr int behindTheMessage = 2;
    loss->setSiblingIndex(behindTheMessage);
    const auto* given = dynamic_cast<const ForfeitModalData*>(modalData.get());
    // The cast gives null for a record of another type. Then, or without a stake, the label keeps
    // the text it has.
    if (!given || !given->lossCurrencyPrice) return;
    const auto& [price, currency] = *given->lossCurrencyPrice;
    // The price is a float and is rounded to a whole number before it is formatted. The currency
    // is a sprite tag within the text, so the label has to read marks.
    itemText->setText(toText(std::llround(price), NumberFormat::Thousands) + " " +
                          StoreUIUtil::getSpriteTagByCurrencyType(currency, false),
                      Marks::Read);
}

}
