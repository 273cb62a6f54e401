#pragma once
#include "features/h2h/H2HMatchSession.h"
#include "ui/modals/GenericModalController.h"

namespace Game {

// Asks whether to give up, and says what that costs.
class ForfeitModalController final : public GenericModalController {
public:
    struct ForfeitModalData : GenericModalData {
        std::optional<CurrencyPrice> lossCurrencyPrice;

        template <class... Parts>  // those of a GenericModalData follow
        explicit ForfeitModalData(std::optional<CurrencyPrice> lossCurrencyPrice, Parts&&... parts)
            : GenericModalData(std::forward<Parts>(parts)...), lossCurrencyPrice(lossCurrencyPrice) {}
    };

    static Promise<bool> ask(const H2HMatchSession& match, LayerType layer);  // whether the player gives up

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<ForfeitModalController>& f);

private:
    Ref<Node> loss;
    Ref<Label> itemText;
};
inline constexpr Window<ForfeitModalController::ForfeitModalData> forfeitModal{"Blueprints/Modals/ForfeitModal"};

}
