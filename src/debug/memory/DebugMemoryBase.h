#pragma once
#include "debug/memory/LiveObject.h"

namespace Game {

// How testers' reports write what the game holds.
class DebugMemoryBase {
public:
    static std::string getSizeString(std::int64_t bytes);  // 9 letters wide: "   1.50KB"
    static std::string getIdString(std::int32_t id);       // "0000002A"

    // Name, type, where it stands, and id.
    static std::string getSceneNodeString(Node* node);
    static std::string getComponentString(Component* component);
    static std::string getLoomObjectString(const LiveObject& object);
    static std::string getOwnerString(const Node* node);

    // What a report counts it among: the first that fits, or "Object".
    static std::string getInterestingTypeFromObject(const LiveObject& object);
    // Rectangles: every element of the interface has one, and they would bury the rest.
    static bool isIgnoreObjectType(const LiveObject& object);

protected:
    static std::string padded(const std::string& text, std::size_t width);  // blanks before it
};

}
