/*
 * Runs a fixed series of view-loading tests in an upper and a lower layer. afterLoad prepares the
 * two views that already exist and resets the series; each later call of onNextTest clears both
 * text fields, advances the counter and starts the test that was due. Views are added to a layer
 * either by path or as an existing object, and the promise that comes back is turned into a
 * success or failure text. The tests are not awaited, so a result may arrive after the next press.
 */
#include "debug/screens/UIUnitTestController.h"

#include "debug/screens/UIUnitTestScreenController.h"
#include "engine/text/RichText.h"
#include "ui/views/ViewExample.h"

namespace Game {

static constexpr const char* testedScreen = "Blueprints/Screens/UIUnitTest/UIUnitTestScreen";

static const ComponentClass<UIUnitTestController> uiUnitTestControllerClass("UIUnitTestController");
static const ViewExample uiUnitTestExample("Screens/UIUnitTest/UIUnitTest", LayerType::Popups,
                                           [] { return ViewData(); });

void UIUnitTestController::describe(Fields<UIUnitTestController>& f) {
    f.inherit<UIScreen>();
    f("logFieldTop", &UIUnitTestController::logFieldTop);
    f("logFieldBottom", &UIUnitTestController::logFieldBottom);
    f("topLayer", &UIUnitTestController::topLayer);
    f("bottomLayer", &UIUnitTestController::bottomLayer);
    f("bottomView1", &UIUnitTestController::bottomView1);
    f("bottomView2", &UIUnitTestController::bottomView2);
    f.method("onNextTest", &UIUnitTestController::onNextTest);
    f.method("onBack", &UIUnitTestController::onBack);
}

// Only the failure's message is escaped. The layer's name goes into the marked text as it is, so
// it should contain no marks.
static void showFailure(Label& field, const std::string& layer, const Failure& failure) {
    field.setText("<color=#FF0000>" + layer + " View Failed: " + escapeMarks(failure.message()) + "</color>",
                  Marks::Read);
}

// Returns at once and writes to the field when the view settles, so the label has to live on after
// this call. The name is copied into both callbacks, as the caller's string may be gone by then.
static void tellResult(const ViewPromise& view, const std::string& layer, Label& field) {
    view.then(&field, [&field, layer](const Ref<UIView>&) { field.setText(layer + " View Loaded Successfully"); })
        .catchError(&field, [&field, layer](const Failure& failure) { showFailure(field, layer, failure); });
}

void UIUnitTestController::loadViewInToLayer(UILayer& layer, Label& logField, const std::string& path,
                                             const ViewData& data) {
    tellResult(layer.addView(path, data), layer.name(), logField);
}
// For a view that already exists. The layer gets its address, and the result is reported just as
// for a view loaded by path.
void UIUnitTestController::loadViewInToLayer(UILayer& layer, Label& logField, UIView& view, const ViewData& data) {
    tellResult(layer.addView(&view, data), layer.name(), logField);
}

void UIUnitTestController::afterLoad() {
    UIScreen::afterLoad();
    // Both references must be set, since they are used here without a check.
    for (UIView* view : {bottomView1.get(), bottomView2.get()})
        view->path = view->name(), view->cache = true;  // lets the tester go back to it
    // The call below spends NONE, which runs no test but leaves the counter at 0, the value of the
    // first test.
    currentUnitTest = UnitTest::NONE;
    onNextTest();
}

void UIUnitTestController::onNextTest() {
    logFieldTop->setText("");
    logFieldBottom->setText("");
    // The due test is remembered before the counter moves on, because the switch needs the old
    // value.
    const UnitTest test = currentUnitTest;
    currentUnitTest = UnitTest(int(test) + 1);
    switch (test) {
        case UnitTest::NONE: return;
        case UnitTest::TEST_1_ALL_SUCCESS: return testSuccess();
        case UnitTest::TEST_2_TOP_FAIL: return testFailureWithFallback();
        // Also takes TEST_2_TOP_FAIL_FALLBACK, which has no case of its own since the second test
        // starts the fallback itself.
        default: return tellThatAllIsDone();
    }
}

void UIUnitTestController::tellThatAllIsDone() {
    const std::string missing = "No Test Setup For " + std::to_string(int(currentUnitTest));
    logFieldTop->setText(missing);
    logFieldBottom->setText(missing);
}

void UIUnitTestController::testSuccess() {
    using LoadData = UIUnitTestScreenController::LoadData;
    loadViewInToLayer(*topLayer, *logFieldTop, testedScreen, LoadData{.failTime = 2, .message = "Top Test Screen 2"});
    bottomLayer->addView(bottomView2.get()).ifPossible();
}

// Chains its own handlers instead of using loadViewInToLayer for the first view, because a failure
// has to start the fallback besides being shown.
void UIUnitTestController::testFailureWithFallback() {
    using LoadData = UIUnitTestScreenController::LoadData;
    topLayer->addView(testedScreen, LoadData{.failTime = 1, .message = "Top Test Screen 3 Success"})
        .then(this, [this](const Ref<UIView>&) { logFieldTop->setText("Top View Loaded Successfully"); })
        .catchError(this, [this](const Failure& failure) {
            showFailure(*logFieldTop, "Top", failure);
            // Going through loadViewInToLayer means that a failing fallback ends in a text and
            // cannot start this handler again.
            loadViewInToLayer(*topLayer, *logFieldTop, testedScreen, LoadData{.message = "Top Test Screen 3 Fallback"});
        });
    loadViewInToLayer(*bottomLayer, *logFieldBottom, *bottomView1, {});
}

void UIUnitTestController::onBack() { bottomLayer->goBack().ifPossible(); }

Promise<> UIUnitTestController::onBackButton() {
    onBack();
    return Promise<>::resolved();
}

}
