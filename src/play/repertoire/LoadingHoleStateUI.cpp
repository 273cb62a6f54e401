#include "play/ui/BaseGameStateUI.h"

namespace Game {

namespace {

// Says that a hole is loading, and nothing else.
class LoadingHoleStateUI : public BaseGameStateUI {
public:
    static void describe(Fields<LoadingHoleStateUI>& f) { f.inherit<BaseGameStateUI>(); }

protected:
    void onEnterState() override {}
    void onExitState() override {}
};
const ComponentClass<LoadingHoleStateUI> loadingHoleStateUIClass("LoadingHoleStateUI");

}

}
