#pragma once
// All that a player has and that a kill must not take: items of all inventories, tokens, cases, levels, his wall. To be
// compared before and after a start.
#include <map>
#include <string>

namespace engine {
class Container;
}

namespace game {

using Belongings = std::map<std::string, std::string>;  // texts by what they tell of

Belongings CaptureBelongings(engine::Container& container);
// Tells what has changed, or nothing.
std::string Compare(const Belongings& before, const Belongings& after);

}  // namespace game
