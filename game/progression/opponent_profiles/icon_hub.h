#pragma once
// The avatars: pictures that the player chooses from, and that opponents and members of leagues have too.
#include <vector>

#include "engine/content/asset.h"
#include "game/names.h"

namespace engine {
class Sprite;
}

namespace game::Legacy {

struct AvatarEntry {
    int32_t id = 0;
    Ref<Sprite> icon;

    static void Describe(Fields<AvatarEntry>& fields);
};

// The list in content/configs/avatars.json.
class IconHub : public Asset {
    REFLECTED(IconHub, Asset)
    static void Describe(Fields<IconHub>& fields);

public:
    static const std::vector<AvatarEntry>& GetAllAvatars();
    // Returns the picture of an avatar. An unknown id gets that of the highest id, and of two entries with one id the later
    // one counts.
    static Sprite* GetAvatar(int32_t id);

private:
    std::vector<AvatarEntry> avatarIcons;
};

}  // namespace game::Legacy
