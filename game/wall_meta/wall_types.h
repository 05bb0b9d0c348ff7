#pragma once
// The catalog of wall levels says what a block of each level is made of and how it behaves in a duel. Level 0 is the
// empty slot. A level has a lower and an upper part, which may differ in material.
//
// Its values come from the presets first, then from the wall items of the item catalogue, then from remote settings.
// A preset says whether the last two may change it.
#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/names.h"
#include "game/wall_meta/wall_materials.h"

namespace engine {
class Sprite;
}

namespace game {

class ItemData;
class ItemsManager;
class StringAttribute;
class WallBlockPreset;
struct WallSettings;

// The preset describes one level.
class WallTypePreset : public Asset {
    REFLECTED(WallTypePreset, Asset)
    static void Describe(Fields<WallTypePreset>& fields);

public:
    // Courses count from the ground, through both rows.
    bool IsLowerCourse(int course) const;
    const WallBlockPreset* BlockAt(int course) const;

    std::string displayName;
    Ref<Sprite> icon;
    Ref<WallBlockPreset> lowerBlock;
    Ref<WallBlockPreset> upperBlock;  // Without it the lower block goes all the way up.
    int lowerSectionHeight = 6;       // In courses.
    float damageReductionPercent = 0;
    bool useLegacyItemBalance = false;
    bool useRemoteBalance = false;
};

class WallPresetCatalog : public Asset {
    REFLECTED(WallPresetCatalog, Asset)
    static void Describe(Fields<WallPresetCatalog>& fields);

public:
    static constexpr std::string_view ResourceName = "WallPresetCatalog";

    int Count() const { return static_cast<int>(presets.size()); }
    const WallTypePreset* AtLevel(int level) const;  // Returns null for a level that doesn't exist.

    std::vector<Ref<WallTypePreset>> presets;  // Level 1 comes first.
};

class WallTypes : public Object {
    REFLECTED(WallTypes, Object)
public:
    static constexpr std::string_view EmptyName = "Empty", EmptyNameKey = "Wall.Empty";
    // These stats stand in where a preset is missing.
    static constexpr WallPartStats Neutral{
        .Hp = 1, .RifleMultiplier = 1, .ShotgunMultiplier = 1, .RocketMultiplier = 1};

    static const WallPresetCatalog* Catalog();  // The catalog of the active WallConfig, or null.
    static int Count();                         // The highest level.
    static int Clamp(int level);
    static const WallTypePreset* Preset(int level);  // The result may be null.

    // ---- Blocks. A level that doesn't exist counts as the nearest one that does.

    static bool IsLowerCourse(int level, int course);
    static const WallBlockPreset* BlockPresetAt(int level, int course);  // The result may be null.
    static WallPartStats Lower(int level);
    static WallPartStats Upper(int level);
    static WallPartStats Part(int level, int course);
    static WallMaterial MaterialAt(int level, int course) { return Part(level, course).Material; }
    // Returns the stats as authored, without what items and remote settings change.
    static WallPartStats PreviewPart(const WallBlockPreset* block) { return BasePart(block); }

    // The share of its damage, from 0 to 1, that a shot loses when it crosses a block of this level.
    static float DamageReduction(int level) { return GetLevel(level).reduction; }
    // The same, but 0 while reductions are switched off. The duel uses this one.
    static float Reduction(int level);

    // ---- What the player sees. The sprites may be null.

    static std::string Name(int level);  // In the player's language.
    static std::string PreviewName(int level);
    static Sprite* Icon(int level);
    static Sprite* HitPlaque(int level);

    // ---- Loading.

    static void EnsureBalance();
    // Starts again from the presets, so remote settings have to be applied again afterwards.
    static void LoadFromItems(const ItemsManager* items);
    static bool LoadedFromItems() { return Current()._loadedFromItems; }  // Each level that asks for an item has one.
    static void ApplyRemote(const WallSettings& settings);

private:
    struct Level {
        WallPartStats lower, upper;
        std::string name;
        Ref<Sprite> icon, hitPlaque;
        const StringAttribute* itemName = nullptr;
        float reduction = 0;
        bool remoteBalance = false;
        bool hasItemBalance = false;
    };

    static WallTypes& Current();
    static Level& GetLevel(int level);
    static Level MakeLevel(int level);
    static WallPartStats BasePart(const WallBlockPreset* block);
    static WallPartStats Sanitize(WallPartStats stats);
    static void TakeItemLook(const ItemData& item, int level);
    static void TakeItemBalance(const ItemData& item, int level);

    // Returns the parts that remote settings may change.
    static std::vector<WallPartStats*> GetRemoteParts();
    static void ApplyRemoteHp(const std::string& text);
    static void ApplyRemoteReductions(const std::string& text);
    static void ApplyRemoteWeapons(const std::string& text);
    static void ApplyRemoteLuckCaps(const std::string& text);

    const WallPresetCatalog* _catalog = nullptr;
    bool _catalogLoaded = false;  // A missing catalog has been logged.
    bool _loadedFromItems = false;
    std::vector<Level> _levels;  // Indexed by level. It is empty until the balance is built.
};

}  // namespace game
