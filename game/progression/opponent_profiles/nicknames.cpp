/*
 * Hands out the nicknames as a reference into the loaded asset, whose `names` field fills the
 * list.
 */
#include "game/progression/opponent_profiles/nicknames.h"

#include "engine/base/register.h"
#include "engine/content/content.h"

namespace game {
REGISTER(Nicknames)

void Nicknames::Describe(Fields<Nicknames>& fields) { fields("names", &Nicknames::_names); }

const std::vector<std::string>& Nicknames::GetAll() { return Content::Load<Nicknames>("configs/nicknames")._names; }

}  // namespace game
