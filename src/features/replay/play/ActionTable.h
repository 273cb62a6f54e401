#pragma once
#include <functional>
#include <map>
#include <typeindex>

namespace Game {

// What is done for each kind of recorded action:
//     actions.on<BattleTimerEmptyEvent>([this](auto&) { battleTimer->setTimerEmpty(); });
template <class Family>
class ActionTable {
public:
    template <class Action>
    void on(std::function<void(const Action&)> perform) {
        kinds[typeid(Action)] = [perform = std::move(perform)](const Family& action) {
            perform(static_cast<const Action&>(action));
        };
    }
    bool perform(const Family& action) const {  // false when there is nothing to do for it
        const auto found = kinds.find(typeid(action));
        if (found == kinds.end()) return false;
        found->second(action);
        return true;
    }

private:
    std::map<std::type_index, std::function<void(const Family&)>> kinds;
};

}
