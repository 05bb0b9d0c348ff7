#pragma once
// The pictures that players choose from, and that opponents and members of leagues have.
#include <optional>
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
    // For an id that nobody has any more, the newest one.
    static Sprite* GetAvatar(int32_t id);
    // Any of them, but for one that somebody beside him has.
    static int32_t DrawId(std::optional<int32_t> taken = {});

private:
    std::vector<AvatarEntry> avatarIcons;
};

}  // namespace game::Legacy
