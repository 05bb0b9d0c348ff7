/*
 * Finds avatar pictures by id and draws random ids, both from one list loaded from content.
 */
#include "game/opponents/icon_hub.h"

#include <algorithm>

#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/content/content.h"
#include "engine/ui/sprite.h"

namespace game::Legacy {
REGISTER(IconHub)

void AvatarEntry::Describe(Fields<AvatarEntry>& fields) { fields("id", &AvatarEntry::id)("icon", &AvatarEntry::icon); }
void IconHub::Describe(Fields<IconHub>& fields) { fields("avatarIcons", &IconHub::avatarIcons); }

const std::vector<AvatarEntry>& IconHub::GetAllAvatars() {
    return Content::Load<IconHub>("configs/avatars").avatarIcons;
}

// The highest id counts as the newest. An empty list gives null.
Sprite* IconHub::GetAvatar(int32_t id) {
    const auto& avatars = GetAllAvatars();
    auto found = std::ranges::find(avatars, id, &AvatarEntry::id);
    if (found == avatars.end()) found = std::ranges::max_element(avatars, {}, &AvatarEntry::id);
    return found == avatars.end() ? nullptr : found->icon.Get();
}

int32_t IconHub::DrawId(std::optional<int32_t> taken) {
    // A copy, because the taken entry is erased from it. Without a `taken` id nothing matches and
    // the list stays whole; if no entry is left, the result is 0.
    std::vector<AvatarEntry> avatars = GetAllAvatars();
    std::erase_if(avatars, [&](const AvatarEntry& avatar) { return avatar.id == taken; });
    return avatars.empty() ? 0 : Random::Current().Pick(avatars).id;
}

}  // namespace game::Legacy
