/*
 * Gives testers screens for trying out delayed loading, typed text, camera gestures and layered
 * views. One screen holds back its loading with a promise that a timer settles; another lends the
 * main camera to PanZoomRotateTest while it is open and hands it back on closing.
 * UIUnitTestController opens UIUnitTestScreenController views with LoadData, whose times decide
 * how long loading lasts and whether it fails; the outcome returns through the view's promise to a
 * text field. onNextTest steps through these tests in the order of the enum.
 */
#include "debug/screens/TestScreens.h"

#include "core/Failures.h"
#include "core/tasks/TaskManager.h"
#include "engine/interface/Label.h"
#include "engine/picture/VirtualCamera.h"
#include "engine/text/RichText.h"
#include "ui/views/ViewExample.h"

namespace Game {

static const ComponentClass<TestScreenController> testScreenControllerClass("TestScreenController");
static const ComponentClass<TestEmojiController> testEmojiControllerClass("TestEmojiController");
static const ComponentClass<PanZoomRotateTest> panZoomRotateTestClass("PanZoomRotateTest");
static const ComponentClass<UIUnitTestScreenController> uiUnitTestScreenControllerClass("UIUnitTestScreenController");
static const ComponentClass<UIUnitTestController> uiUnitTestControllerClass("UIUnitTestController");
static const ViewExample testScreenExample("Screens/UIUnitTest/TestScreen", LayerType::Popups,
                                           [] { return ViewData(); });

static constexpr float dataComesAfter = 3;  // seconds
// Time of one half of the leap: growing and shrinking take 0.3 seconds each, so the whole of it
// lasts 0.6.
static constexpr Seconds leapTime{0.3};
static constexpr float leapScale = 1.2f;

void TestScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                     const ViewData& restoreState) {
    // The promise has to exist before it can be added as a dependency, and both happen before the
    // base class begins to load.
    fetchDataPromise.emplace("data of the test screen");
    addLoadDependency(*fetchDataPromise);
    AutoPromiseTimer::instance()->WaitFor(dataComesAfter).then(this, [this] {
        // dataUpdatedHandler is public, so data may come before the 3 seconds are over. The
        // promise is empty by then, and the timer leaves those data alone.
        if (fetchDataPromise) dataUpdatedHandler(std::make_shared<SomeData>());
    });
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

// Stores the data first and resolves afterwards, so that whatever continues after loading already
// finds them in data().
void TestScreenController::dataUpdatedHandler(std::shared_ptr<SomeData> data) {
    someData = std::move(data);
    // The exchange empties the member before resolving. A second call therefore replaces the data
    // but finds no promise, and nothing is resolved twice.
    if (auto awaited = std::exchange(fetchDataPromise, {})) awaited->resolve();
}

// Plays the same leap in both directions, since the second parameter is ignored. The scale goes
// from 1 to 1.2 while the alpha rises from 0 to 1, then back to 1 at full alpha.
void TestScreenController::show(const ViewPromise& showPromise, bool) {
    beginShow();
    const auto scaleTo = [this](float from, float to) {
        // The depth keeps its scale of 1; just width and height leap.
        return tween(this, from, to, leapTime, [this](float scale) { node().setLocalScale(Vec3(scale, scale, 1)); });
    };
    Sequence()
        .then(scaleTo(1, leapScale))
        .with(tween(this, 0.0f, 1.0f, leapTime, [this](float alpha) { canvasGroup->setAlpha(alpha); }))
        .then(scaleTo(leapScale, 1))
        .onRealTime()
        .onComplete(this, [this, showPromise] { showPromise.resolveIfPending(this); });
}

void TestEmojiController::describe(Fields<TestEmojiController>& f) {
    f.inherit<UIScreen>();
    f("outputFields", &TestEmojiController::outputFields);
    f.method("handleInput", &TestEmojiController::handleInput);
}

void TestEmojiController::handleInput(const std::string& text) {
    // Each label gets the same text, so differences between them come from the labels themselves.
    // With an empty list nothing happens.
    for (const auto& field : outputFields) field->setText(text);
}

namespace {

// An empty screen for trying out physics.
struct PhysicsPlaygroundScreenController final : UIScreen {
    static void describe(Fields<PhysicsPlaygroundScreenController>& f) { f.inherit<UIScreen>(); }
};
const ComponentClass<PhysicsPlaygroundScreenController> playgroundClass("PhysicsPlaygroundScreenController");
const ViewExample playgroundExample("Screens/PhysicsPlayground/PhysicsPlaygroundScreen", LayerType::Popups,
                                    [] { return ViewData(); });

}

// --- a camera that fingers move

void PanZoomRotateTest::created() {
    input = node().add<InputPanZoomRotate>();
    camera = node().get<engine::Camera>();
    input->cameraContext = camera;
    input->sparesInterface = false;  // needed because its own screen covers everything
}

// Applies what the input has gathered: rotation and zoom are changes added to the present state,
// while a pan gives a whole new position.
void PanZoomRotateTest::lateUpdate() {
    if (!camera || !input) return;
    // Multiplying on the right turns the node about its own forward axis, however it is already
    // turned. The delta is in degrees and its sign is reversed: a delta of 10 turns the node by
    // -10 degrees, about -0.175 radians.
    node().setRotation(node().rotation() * glm::angleAxis(glm::radians(-input->rotationDelta), engine::forward));
    if (input->panPosition) node().setPosition(*input->panPosition);
    // A positive zoom narrows the field: 60 with a delta of 5 becomes 55, while 12 with a delta of
    // 5 would be 7 and stops at 10. A field that starts outside 10 to 100 is pulled into that
    // range even without a zoom.
    camera->field = std::clamp(camera->field - input->zoomDelta, leastField, mostField);
}

void PanZoomRotateTest::destroyed() {
    if (input) input->destroy();
}

namespace {

// Takes over the screen's camera from its usual controller while this is open.
class PanZoomRotateScreen final : public UIScreen {
public:
    void afterLoad() override {
        UIScreen::afterLoad();
        engine::Camera* camera = engine::Camera::main();
        // Without a camera, test stays empty, which is how closed() knows that there is nothing to
        // give back.
        if (!camera) return note->setText("There is nothing to look at: open this on a hole.");
        brain = camera->node().get<CameraBrain>();
        // Has to be read before the test component is added, since that one changes the field in
        // each lateUpdate.
        field = camera->field;
        // Switched off before the test begins, so that the two do not both steer the camera. A
        // camera without a CameraBrain works too.
        if (brain) brain->setEnabled(false);
        test = camera->node().add<PanZoomRotateTest>();
    }
    // Undoes afterLoad in reverse: the field is restored through the test's camera reference, then
    // the test goes, and last the usual controller takes over again.
    void closed() override {
        if (!test) return;
        test->camera->field = field;
        test->destroy();
        if (brain) brain->setEnabled(true);
    }
    static void describe(Fields<PanZoomRotateScreen>& f) {
        f.inherit<UIScreen>();
        f("note", &PanZoomRotateScreen::note);
    }

private:
    Ref<Label> note;
    Ref<PanZoomRotateTest> test;
    Ref<CameraBrain> brain;
    float field = 0;  // the camera's field before
};
const ComponentClass<PanZoomRotateScreen> panZoomRotateScreenClass("PanZoomRotateScreen");
const ViewExample panZoomRotateExample("Screens/UIUnitTest/PanZoomRotate", LayerType::Popups,
                                       [] { return ViewData(); });

}

// --- views that fail

void UIUnitTestScreenController::describe(Fields<UIUnitTestScreenController>& f) {
    f.inherit<UIScreen>();
    f.optional("loadTime", &UIUnitTestScreenController::loadTime);
    f.optional("unLoadTime", &UIUnitTestScreenController::unLoadTime);
    f.optional("failTime", &UIUnitTestScreenController::failTime);
    f("background", &UIUnitTestScreenController::background);
    f("loadingColor", &UIUnitTestScreenController::loadingColor);
    f("readyColor", &UIUnitTestScreenController::readyColor);
    f("unloadingColor", &UIUnitTestScreenController::unloadingColor);
    f("messageField", &UIUnitTestScreenController::messageField);
}

// Turns the times into load dependencies before the base class begins to load. The two timers
// start together and do not follow one another: with a loadTime of 5 and a failTime of 2, the
// failure comes after 2 seconds, not 7.
void UIUnitTestScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                           const ViewData& restoreState) {
    background->setColor(loadingColor);
    const auto* given = data.as<LoadData>();
    // A copy is kept, because beginUnload needs the unload time long after this call. Data of
    // another type, or none, lead to the values set on the component, with the view's name as the
    // message.
    loadData = given ? *given : LoadData{loadTime, unLoadTime, failTime, name()};
    messageField->setText(loadData.message);
    auto* timer = AutoPromiseTimer::instance();
    if (loadData.loadTime > 0) addLoadDependency(timer->WaitFor(loadData.loadTime));
    // Throwing inside the continuation makes the dependency fail instead of finish. A time of 0 or
    // less adds no dependency at all.
    if (loadData.failTime > 0)
        addLoadDependency(timer->WaitFor(loadData.failTime).then([] { throw NonFatalException("Failed To Load"); }));
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void UIUnitTestScreenController::afterLoad() {
    UIScreen::afterLoad();
    background->setColor(readyColor);
}

void UIUnitTestScreenController::beginUnload(const ViewPromise& unloadPromise) {
    background->setColor(unloadingColor);
    // The base class begins to unload only after the wait, so the view stays in its unloading
    // colour until then. The promise is copied into the callback, since the reference may not
    // outlive this call.
    AutoPromiseTimer::instance()->WaitFor(loadData.unLoadTime).then(this, [this, unloadPromise] {
        UIScreen::beginUnload(unloadPromise);
    });
}

static constexpr const char* testedScreen = "Blueprints/Screens/UIUnitTest/UIUnitTestScreen";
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

// Marks are read here to get the red colour, so the message has to be escaped: a "<" in it would
// otherwise be taken for the start of a mark.
static void showFailure(Label& field, const std::string& layer, const Failure& failure) {
    field.setText("<color=#FF0000>" + layer + " View Failed: " + escapeMarks(failure.message()) + "</color>",
                  Marks::Read);
}

// The layer's name is captured by copy because the view settles after this call has returned. The
// field is captured by reference and is also passed as the owner of both callbacks.
static void tellResult(const ViewPromise& view, const std::string& layer, Label& field) {
    view.then(&field, [&field, layer](const Ref<UIView>&) { field.setText(layer + " View Loaded Successfully"); })
        .catchError(&field, [&field, layer](const Failure& failure) { showFailure(field, layer, failure); });
}

void UIUnitTestController::loadViewInToLayer(UILayer& layer, Label& logField, const std::string& path,
                                             const ViewData& data) {
    tellResult(layer.addView(path, data), layer.name(), logField);
}
void UIUnitTestController::loadViewInToLayer(UILayer& layer, Label& logField, UIView& view, const ViewData& data) {
    tellResult(layer.addView(&view, data), layer.name(), logField);
}

void UIUnitTestController::afterLoad() {
    UIScreen::afterLoad();
    // These two views are not loaded from a path, so they get their own name as one.
    for (UIView* view : {bottomView1.get(), bottomView2.get()})
        view->path = view->name(), view->cache = true;  // lets the tester go back to it
    // Starting at NONE makes the following call just clear the fields and move on, so that the
    // first press begins the first test.
    currentUnitTest = UnitTest::NONE;
    onNextTest();
}

void UIUnitTestController::onNextTest() {
    logFieldTop->setText("");
    logFieldBottom->setText("");
    const UnitTest test = currentUnitTest;
    // Advanced before the test runs. The enum counts from -1: afterLoad leaves 0, the first press
    // runs 0 and leaves 1, the second runs 1 and leaves 2, and later presses reach the default
    // case.
    currentUnitTest = UnitTest(int(test) + 1);
    switch (test) {
        case UnitTest::NONE: return;
        case UnitTest::TEST_1_ALL_SUCCESS: return testSuccess();
        case UnitTest::TEST_2_TOP_FAIL: return testFailureWithFallback();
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

// The upper layer gets a view that fails after 1 second, and the error handler then loads a
// replacement. The lower layer does not wait for any of this.
void UIUnitTestController::testFailureWithFallback() {
    using LoadData = UIUnitTestScreenController::LoadData;
    topLayer->addView(testedScreen, LoadData{.failTime = 1, .message = "Top Test Screen 3 Success"})
        .then(this, [this](const Ref<UIView>&) { logFieldTop->setText("Top View Loaded Successfully"); })
        .catchError(this, [this](const Failure& failure) {
            showFailure(*logFieldTop, "Top", failure);
            // The replacement has no times, so it adds no delay or failure of its own. Its result
            // overwrites the failure text, and if it fails too, that is shown without another
            // attempt.
            loadViewInToLayer(*topLayer, *logFieldTop, testedScreen, LoadData{.message = "Top Test Screen 3 Fallback"});
        });
    loadViewInToLayer(*bottomLayer, *logFieldBottom, *bottomView1, {});
}

void UIUnitTestController::onBack() { bottomLayer->goBack().ifPossible(); }

// The promise is already resolved when it is returned; it does not wait for the layer to finish
// going back.
Promise<> UIUnitTestController::onBackButton() {
    onBack();
    return Promise<>::resolved();
}

}
