#include "features/h2h/match/ForfeitModalController.h"

#include "core/text/NumberExtensions.h"
#include "features/store/StoreUIUtil.h"

namespace Game {

static const ComponentClass<ForfeitModalController> forfeitModalClass("ForfeitModalController");

void ForfeitModalController::describe(Fields<ForfeitModalController>& f) {
    f.inherit<GenericModalController>();
    f("loss", &ForfeitModalController::loss);
    f("itemText", &ForfeitModalController::itemText);
}

UIManager::Answer ForfeitModalController::ask(const std::shared_ptr<ForfeitModalData>& question) {
    UIManager::Answer answer;
    question->alertPromise = answer;
    auto* interface = UIManager::instance();
    interface->loadViewIntoLayer("Blueprints/Modals/ForfeitModal", LayerType::Popups, question)
        .catchError(interface, [answer](const Failure&) {
            if (answer.isPending()) answer.resolve();
        });
    return answer;
}

void ForfeitModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                       const ViewData& restoreState) {
    GenericModalController::beginLoad(loadPromise, data, restoreState);
    constexpr int behindTheMessage = 2;
    loss->setSiblingIndex(behindTheMessage);
    const auto* given = dynamic_cast<const ForfeitModalData*>(modalData.get());
    if (!given || !given->lossCurrencyPrice) return;
    const auto& [price, currency] = *given->lossCurrencyPrice;
    itemText->setText(toText(std::llround(price), NumberFormat::Thousands) + " " +
                          StoreUIUtil::getSpriteTagByCurrencyType(currency, false),
                      Marks::Read);
}

}
