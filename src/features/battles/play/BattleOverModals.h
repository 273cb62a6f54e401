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

// Behind one: the time is up, he goes on, or he is out. Says it by a word and a sign.
class BattleStageOverModalController final : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<BattleStageOverModalController>& f);

private:
    Ref<Label> title, subTitle;
};

// Behind the last one: his place.
class BattleOverModalController final : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<BattleOverModalController>& f);

private:
    Ref<Label> title;
};

}
