#pragma once
// The cartridges of a fighter, in the order in which he fires them, and their icons on the screen.
#include <deque>

#include "engine/scene/component.h"
#include "game/duel/collectable_type.h"
#include "game/names.h"

namespace game::Legacy {

class Magazine : public Component {
    REFLECTED(Magazine, Component)
public:
    void SetBullet(CollectableType type) { _bullets.push_back(type); }  // one more, fired last
    CollectableType GetNextBullet() const { return _bullets.empty() ? CollectableType::None : _bullets.front(); }
    void RemoveBullet() { _bullets.pop_front(); }  // of a magazine that isn't empty
    int Count() const { return static_cast<int>(_bullets.size()); }

private:
    std::deque<CollectableType> _bullets;
};

}  // namespace game::Legacy
