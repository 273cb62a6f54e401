#include "ui/widgets/OpenRtxLink.h"

#include "core/services/ServiceLocator.h"
#include "engine/device/Device.h"
#include "engine/interface/Label.h"
#include "models/GameDataServiceApi.h"

namespace Game {

namespace {

void openPage(const std::function<void()>& window, const char* setting) {
    if (window) return window();
    if (!ServiceLocator::instanceValid() || !ServiceLocator::instance()->hasService<GameDataServiceApi>()) return;
    GameData data = getService<GameDataServiceApi>().getCachedGlobalGameData();
    if (auto* address = data ? data->settings.get(setting) : nullptr) Device::current().openLink(*address);
}

}

void OpenRtxLink::pointerClicked(PointerEvent& event) {
    auto* label = node().get<Label>();
    auto link = label ? label->linkAt(event.point) : std::nullopt;
    if (!link) return;
    const LegalPages& pages = world().part<LegalPages>();
    if (*link == "Terms") openPage(pages.goToTerms, "termsURL");
    else if (*link == "Privacy") openPage(pages.goToPrivacy, "privacyURL");
    else Device::current().openLink(*link);
}

const ComponentClass<OpenRtxLink> openRtxLinkClass("OpenRtxLink");

}
