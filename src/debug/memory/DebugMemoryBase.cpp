#include "debug/memory/DebugMemoryBase.h"

#include "core/AssetUtil.h"
#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/interface/Picture.h"
#include "engine/picture/Camera.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/picture/Renderer.h"
#include "engine/text/PlainText.h"

namespace Game {

static std::string described(const LiveObject& object, const char* nameless, const char* ownerKey, const Node* owner) {
    const std::string name = object.name();
    return "(name=" + (name.empty() ? nameless : name) + ")(type=" + object.typeName() + ")" +
           (ownerKey ? std::string("(") + ownerKey + "=" + DebugMemoryBase::getOwnerString(owner) + ")" : "") +
           "(instanceId=" + DebugMemoryBase::getIdString(object.id()) + ")";
}

std::string DebugMemoryBase::padded(const std::string& text, std::size_t width) {
    return std::string(width - std::min(width, text.size()), ' ') + text;
}

std::string DebugMemoryBase::getSizeString(std::int64_t bytes) {
    return padded(AssetUtil::MemoryStats::getSizeString(bytes), 9);
}

std::string DebugMemoryBase::getIdString(std::int32_t id) { return formatted("%08X", unsigned(id)); }

std::string DebugMemoryBase::getOwnerString(const Node* node) { return AssetUtil::getOwnerString(node); }

std::string DebugMemoryBase::getSceneNodeString(Node* node) {
    if (!node) return "SceneNode: <null>";
    return "SceneNode: " + described(LiveObject(*node), "none", "ownership", node);
}

std::string DebugMemoryBase::getComponentString(Component* component) {
    if (!component) return "Component: <null>";
    return "Component: " + described(LiveObject(*component), "no name", "owner", &component->node());
}

std::string DebugMemoryBase::getLoomObjectString(const LiveObject& object) {
    if (object.isNode()) return getSceneNodeString(object.node());
    if (object.isComponent()) return getComponentString(object.component());
    return object.exists() ? "Object: " + described(object, "none", nullptr, nullptr) : "Object: <null>";
}

// Renderers and cameras are ordinary components here, but the report has groups of their own for them.
std::string DebugMemoryBase::getInterestingTypeFromObject(const LiveObject& object) {
    Component* component = object.component();
    if (!component) return object.isComponent() ? "Object" : object.typeName();
    const auto isJust = [component](const std::type_info& type) { return typeid(*component) == type; };
    if (dynamic_cast<Picture*>(component)) return "Image";
    if (isJust(typeid(ClipPlayer))) return "ClipPlayer";
    if (dynamic_cast<Animator*>(component)) return "Animator";
    if (isJust(typeid(ParticleSystem))) return "ParticleSystem";
    if (dynamic_cast<MeshRenderer*>(component)) return "MeshRenderer";
    return isJust(typeid(Camera)) ? "Camera" : "Component";
}

bool DebugMemoryBase::isIgnoreObjectType(const LiveObject& object) {
    return dynamic_cast<Element*>(object.component()) != nullptr;
}

}
