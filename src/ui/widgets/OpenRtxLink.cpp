#include "ui/widgets/OpenRtxLink.h"

#include "engine/device/Device.h"
#include "engine/interface/Label.h"
#include "engine/world/World.h"

namespace Game {

using namespace engine;

void OpenRtxLink::pointerClicked(PointerEvent& event) {
    auto* label = node().get<Label>();
    auto link = label ? label->linkAt(event.point) : std::nullopt;
    if (!link) return;
    const LegalPages& pages = world().part<LegalPages>();
    if (*link == "Terms")
        pages.goToTerms();
    else if (*link == "Privacy")
        pages.goToPrivacy();
    else
        Device::current().openLink(*link);
}

const ComponentClass<OpenRtxLink> openRtxLinkClass("OpenRtxLink");

}
