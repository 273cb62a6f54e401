#pragma once
#include "ui/modals/GenericModalController.h"
#include "ui/views/UIManager.h"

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

    static UIManager::Answer ask(const std::shared_ptr<ForfeitModalData>& question);

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<ForfeitModalController>& f);

private:
    Ref<Node> loss;
    Ref<Label> itemText;
};

}
