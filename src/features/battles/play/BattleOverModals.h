#pragma once
#include "engine/interface/Face.h"
#include "engine/interface/Label.h"
#include "features/battles/BattleStageStates.h"
#include "ui/views/UIScreen.h"

namespace Game {

// Before a stage: which one it is, how long it lasts, and how many go on.
class BattleIntroStateUI final : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<BattleIntroStateUI>& f);

private:
    Ref<Label> titleField, cutLineField, timeField;
};

// After a stage: the time is up, the player goes on, or the player is out. A word and a sign say which.
class BattleStageOverModalController final : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<BattleStageOverModalController>& f);

private:
    Ref<Label> title, subTitle;
};

// After the last stage: the player's place.
class BattleOverModalController final : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<BattleOverModalController>& f);

private:
    Ref<Label> title;
};

}
