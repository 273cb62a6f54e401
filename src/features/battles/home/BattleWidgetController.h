#pragma once
#include "engine/interface/Label.h"
#include "features/battles/BattleServiceApi.h"
#include "ui/views/UIView.h"

namespace Game {

// The way from the menu to the battles. It says when the next one begins, or that the player is in one.
class BattleWidgetController final : public UIView {
public:
    void onPressed();

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<BattleWidgetController>& f);

private:
    void updateUI();

    std::vector<BattleInfoPointer> scheduledBattles;
    Ref<Label> status;
};

}
