/*
 * Imitates a slow or failing view with timers. beginLoad settles the times and the message, either
 * from the LoadData passed in or from the component's own fields, and turns them into load
 * dependencies; beginUnload later uses the stored copy for its delay. The background's colour
 * changes at each of the three stages.
 */
#include "debug/screens/UIUnitTestScreenController.h"

#include "core/Failures.h"
#include "core/tasks/TaskManager.h"

namespace Game {

static const ComponentClass<UIUnitTestScreenController> uiUnitTestScreenControllerClass("UIUnitTestScreenController");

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

void UIUnitTestScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                           const ViewData& restoreState) {
    background->setColor(loadingColor);
    const auto* given = data.as<LoadData>();
    // The pointer is null when the data hold no LoadData, for instance when the view is opened
    // with empty data.
    loadData = given ? *given : LoadData{loadTime, unLoadTime, failTime, name()};
    messageField->setText(loadData.message);
    auto* timer = AutoPromiseTimer::instance();
    // Dependencies are added before the base class's beginLoad is called below.
    if (loadData.loadTime > 0) addLoadDependency(timer->WaitFor(loadData.loadTime));
    if (loadData.failTime > 0)
        addLoadDependency(timer->WaitFor(loadData.failTime).then([] { throw NonFatalException("Failed To Load"); }));
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void UIUnitTestScreenController::afterLoad() {
    // The base class finishes first, then the colour reports that the view is ready.
    UIScreen::afterLoad();
    background->setColor(readyColor);
}

void UIUnitTestScreenController::beginUnload(const ViewPromise& unloadPromise) {
    background->setColor(unloadingColor);
    // Even an unload time of 0 goes through the timer. The base class is called from the callback,
    // so unloading cannot begin before the wait ends.
    AutoPromiseTimer::instance()->WaitFor(loadData.unLoadTime).then(this, [this, unloadPromise] {
        UIScreen::beginUnload(unloadPromise);
    });
}

}
