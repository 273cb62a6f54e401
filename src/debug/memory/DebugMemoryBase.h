#pragma once
#include "debug/memory/LiveObject.h"

namespace Game {

// The base of the testers' memory reports, which formats what they write.
class DebugMemoryBase {
public:
    static std::string getSizeString(std::int64_t bytes);  // 9 letters wide: "   1.50KB"
    static std::string getIdString(std::int32_t id);       // "0000002A"

    // Gives the node's name, type, place and id.
    static std::string getSceneNodeString(Node* node);
    static std::string getComponentString(Component* component);
    static std::string getLoomObjectString(const LiveObject& object);
    static std::string getOwnerString(const Node* node);

    // The group under which a report counts the object: the first that fits, or "Object".
    static std::string getInterestingTypeFromObject(const LiveObject& object);
    // Leaves out rectangles: every element of the interface has one, and they would bury the rest.
    static bool isIgnoreObjectType(const LiveObject& object);

protected:
    static std::string padded(const std::string& text, std::size_t width);  // filled up with blanks in front
};

}
