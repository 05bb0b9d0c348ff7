#pragma once
// The pictures that players choose from, and that opponents and members of leagues have.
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

// What content/configs/avatars.json holds.
class IconHub : public Asset {
    REFLECTED(IconHub, Asset)
    static void Describe(Fields<IconHub>& fields);

public:
    static const std::vector<AvatarEntry>& GetAllAvatars();
    // Of two entries with one id, the later one counts. An unknown id gives the picture of the highest one.
    static Sprite* GetAvatar(int32_t id);

private:
    std::vector<AvatarEntry> avatarIcons;
};

}  // namespace game::Legacy
