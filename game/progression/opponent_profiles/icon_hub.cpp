/*
 * Finds avatar pictures in a loaded asset, and falls back to another entry so that an unknown id
 * still gets a picture.
 */
#include "game/progression/opponent_profiles/icon_hub.h"

#include "engine/base/register.h"
#include "engine/content/content.h"
#include "engine/ui/sprite.h"

namespace game::Legacy {
REGISTER(IconHub)

void AvatarEntry::Describe(Fields<AvatarEntry>& fields) { FIELDS(id, icon); }
void IconHub::Describe(Fields<IconHub>& fields) { FIELDS(avatarIcons); }

const std::vector<AvatarEntry>& IconHub::GetAllAvatars() {
    return Content::Load<IconHub>("configs/avatars").avatarIcons;
}

Sprite* IconHub::GetAvatar(int32_t id) {
    const AvatarEntry *named = nullptr, *highest = nullptr;
    // The loop doesn't stop at a match, since a later entry may have the same id. An empty list
    // leaves both pointers null, and the result is null.
    for (const AvatarEntry& avatar : GetAllAvatars()) {
        if (avatar.id == id) named = &avatar;
        if (!highest || avatar.id >= highest->id) highest = &avatar;
    }
    const AvatarEntry* found = named ? named : highest;
    return found ? found->icon.Get() : nullptr;
}

}  // namespace game::Legacy
