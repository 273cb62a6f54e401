#pragma once
#include <concepts>

#include "engine/math/Vector.h"
#include "engine/world/Component.h"
#include "engine/world/Layer.h"

namespace engine {

enum class Inactive { Skip, Include };

// Told of what changes a node's picture without any component having a hand in it. The interface lays out and draws
// only what has changed.
class NodeWatcher {
public:
    virtual void nodeMoved() = 0;        // its own place, rotation or scale was set, or its parent changed
    virtual void childrenChanged() = 0;  // one came, went or changed its place among them

protected:
    ~NodeWatcher() = default;
};

// A thing in the world: a name, a place, children in order, and components that make it do something.
// The world owns its roots, a node its children and components.
class Node final : public Object {
public:
    // Below the parent, or as a root of the current world. Below a destroyed one it is destroyed from the beginning: no
    // hook of it is called.
    static Node& create(std::string name, Node* parent = nullptr);
    ~Node() override;

    World& world() const { return *owner; }
    bool isAwake() const { return owner != nullptr; }  // false while a blueprint builds it: no world, no hooks yet
    const std::string& name() const { return title; }
    void rename(std::string name) { title = std::move(name); }
    std::string path() const;  // "Hole/Flag/Cloth"

    // --- the tree
    Node* parent() const { return above; }
    std::span<Node* const> children() const { return below; }
    std::size_t siblingIndex() const;
    void setSiblingIndex(std::size_t index);
    enum class Keep { Place, WorldPlace };
    void setParent(Node* parent, Keep keep = Keep::Place);                  // destroys it if the parent is
    bool isInside(const Node& other) const;                                 // the other itself included
    Node* child(std::string_view path) const { return find(below, path); }  // "Flag/Cloth", or none

    bool isActive() const { return ownActive; }
    bool isActiveInTree() const { return treeActive; }
    void setActive(bool isActive);

    int layer = 0;
    void setLayerBelow(int layer);  // for it and all inside
    std::string layerTitle() const { return layerName(layer); }
    void setLayerTitle(const std::string& title) { setLayerBelow(layerNamed(title)); }

    // Takes effect at the end of the frame; every Ref to it, its components and all inside reads none from here on.
    void destroy();
    void destroyChildren();
    void keepOnSceneLoad() { isKept = true; }  // of a root
    bool isKeptOnSceneLoad() const { return isKept; }

    // --- components
    template <std::derived_from<Component> T, class... Args>
    T& add(Args&&... args) {
        auto made = std::make_unique<T>(std::forward<Args>(args)...);
        T& component = *made;
        attach(std::move(made), recordOf<T>(), frameHooksOf<T>());
        return component;
    }
    Component& add(const ComponentInfo& info);
    const std::vector<std::unique_ptr<Component>>& components() const { return parts; }

    // By class or interface. `above` and `below` begin with the node itself; below goes depth first.
    template <class T>
    T* get() const {
        for (auto& part : parts)
            if (part->isAlive())
                if (T* found = cast<T>(part.get())) return found;
        return nullptr;
    }
    template <class T>
    T& getOrAdd() {
        T* found = get<T>();
        return found ? *found : add<T>();
    }
    template <class T>
    T* findAbove() const {
        for (const Node* node = this; node; node = node->above)
            if (T* found = node->get<T>()) return found;
        return nullptr;
    }
    template <class T>
    T* findBelow(Inactive inactive = Inactive::Skip) const {
        if (inactive == Inactive::Skip && !treeActive) return nullptr;
        if (T* found = get<T>()) return found;
        for (Node* node : below)
            if (T* found = node->findBelow<T>(inactive)) return found;
        return nullptr;
    }
    template <class T>
    std::vector<T*> findAllBelow(Inactive inactive = Inactive::Skip) const {
        std::vector<T*> found;
        collect(found, inactive);
        return found;
    }

    // Calls the described method of this name on each component that has one. No receiver is no error.
    // The argument must be of the type that the method takes.
    template <class A>
    void send(std::string_view method, const A& argument) const {
        sendTyped(method, &typeid(A), &argument);
    }
    void send(std::string_view method) const { sendTyped(method, nullptr, nullptr); }

    // --- the place: feet; rotation and scale relative to the parent
    const Vec3& localPosition() const { return place; }
    const Quat& localRotation() const { return turn; }
    const Vec3& localScale() const { return size; }
    void setLocalPosition(const Vec3& position) { place = position, placed(); }
    void setLocalRotation(const Quat& rotation) { turn = rotation, placed(); }
    Vec3 localAngles() const { return eulerAngles(turn); }  // degrees
    void setLocalAngles(const Vec3& angles) { setLocalRotation(eulerRotation(angles)); }
    void setLocalScale(const Vec3& scale) { size = scale, placed(); }
    Vec3 position() const { return Vec3(worldMatrix()[3]); }
    Quat rotation() const;
    void setPosition(const Vec3& position);
    void setRotation(const Quat& rotation);
    Vec3 forward() const { return rotation() * engine::forward; }
    Vec3 up() const { return rotation() * engine::up; }
    Vec3 right() const { return rotation() * engine::right; }
    Vec3 toWorld(const Vec3& localPoint) const { return Vec3(worldMatrix() * Vec4(localPoint, 1)); }
    Vec3 toLocal(const Vec3& worldPoint) const { return Vec3(glm::inverse(worldMatrix()) * Vec4(worldPoint, 1)); }
    const Mat4& worldMatrix() const;
    std::uint32_t moves() const { return moveCount; }  // changes with each change of the place in the world

    NodeWatcher* watcher = nullptr;  // at most one; it clears this before it ends

    // --- building trees before they come to life (blueprints): nothing is called until `awaken`
    static std::unique_ptr<Node> build(std::string name);
    Node& buildChild(std::string name);
    Component& buildComponent(const ComponentInfo& info);
    static Node& awaken(std::unique_ptr<Node> built, Node* parent);

private:
    friend class Component;
    friend class World;
    explicit Node(std::string name) : title(std::move(name)) {}

    template <class T>
    static T* cast(Component* part) {
        if constexpr (std::is_same_v<T, Component>)
            return part;
        else if constexpr (std::is_final_v<T> && std::is_base_of_v<Component, T>)  // most are; ten times as fast
            return typeid(*part) == typeid(T) ? static_cast<T*>(part) : nullptr;
        else
            return dynamic_cast<T*>(part);
    }
    template <class T>
    void collect(std::vector<T*>& found, Inactive inactive) const {
        if (inactive == Inactive::Skip && !treeActive) return;
        for (auto& part : parts)
            if (part->isAlive())
                if (T* match = cast<T>(part.get())) found.push_back(match);
        for (Node* node : below) node->collect(found, inactive);
    }

    static Node* find(std::span<Node* const> among, std::string_view path);
    void attach(std::unique_ptr<Component> part, const RecordType* record, std::uint8_t frameHooks);
    void link(Node* parent);
    void unlink();
    void refreshActive();
    void endLives();
    void moved();
    void placed() {
        moved();
        if (watcher) watcher->nodeMoved();
    }
    void sendTyped(std::string_view method, const std::type_info* type, const void* argument) const;
    std::vector<Node*>& siblings() const;

    std::string title;
    World* owner = nullptr;  // none while being built
    Node* above = nullptr;
    std::vector<Node*> below;  // owned
    std::vector<std::unique_ptr<Component>> parts;
    bool ownActive = true, treeActive = false, isKept = false;

    Vec3 place{0}, size{1};
    Quat turn{1, 0, 0, 0};
    mutable Mat4 matrix{1};
    mutable bool isMatrixOld = true;
    std::uint32_t moveCount = 0;
};

}
