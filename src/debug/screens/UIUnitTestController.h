#pragma once
#include "engine/interface/Label.h"
#include "ui/views/UILayer.h"
#include "ui/views/UIScreen.h"

namespace Game {

// Loads views into two levels, some of which take their time or fail, and shows what came of each.
class UIUnitTestController final : public UIScreen {
public:
    enum class UnitTest { NONE = -1, TEST_1_ALL_SUCCESS, TEST_2_TOP_FAIL, TEST_2_TOP_FAIL_FALLBACK };

    void onNextTest();
    void onBack();                      // the lower level, by one view
    Promise<> onBackButton() override;  // the same

    // The field shows whether it has come, or why not.
    static void loadViewInToLayer(UILayer& layer, Label& logField, const std::string& path, const ViewData& data);
    static void loadViewInToLayer(UILayer& layer, Label& logField, UIView& view, const ViewData& data);

    void afterLoad() override;
    static void describe(Fields<UIUnitTestController>& f);

private:
    void testFailureWithFallback();
    Ref<Label> logFieldTop, logFieldBottom;
    Ref<UILayer> topLayer, bottomLayer;
    Ref<UIView> bottomView1, bottomView2;  // there from the beginning
    UnitTest currentUnitTest = UnitTest::NONE;
};

}
