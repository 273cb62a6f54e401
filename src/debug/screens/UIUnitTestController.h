#pragma once
#include "engine/interface/Label.h"
#include "ui/views/UILayer.h"
#include "ui/views/UIScreen.h"

namespace Game {

// Loads views into two layers and shows the result of each. Some of the views are slow or fail on purpose. Each press of
// the button begins another test.
class UIUnitTestController final : public UIScreen {
public:
    enum class UnitTest {
        NONE = -1,
        TEST_1_ALL_SUCCESS,
        TEST_2_TOP_FAIL,
        TEST_2_TOP_FAIL_FALLBACK  // begins by itself, when the view of the second test has failed
    };

    void onNextTest();
    void onBack();                      // goes back by one view in the lower layer
    Promise<> onBackButton() override;  // the same

    // The text field shows whether the view has loaded, or why not.
    static void loadViewInToLayer(UILayer& layer, Label& logField, const std::string& path, const ViewData& data);
    static void loadViewInToLayer(UILayer& layer, Label& logField, UIView& view, const ViewData& data);

    void afterLoad() override;
    static void describe(Fields<UIUnitTestController>& f);

private:
    void testSuccess();
    void testFailureWithFallback();
    void tellThatAllIsDone();
    Ref<Label> logFieldTop, logFieldBottom;
    Ref<UILayer> topLayer, bottomLayer;
    Ref<UIView> bottomView1, bottomView2;       // there from the start
    UnitTest currentUnitTest = UnitTest::NONE;  // the one that begins next
};

}
