#pragma once
// What the older parts of the game keep in the settings store, with the values of a new player. A key's text never
// changes, however it is spelt: it is on every phone. Nothing uses two thirds of them.
#include <string>
#include <vector>

namespace game {

template <class T>
struct GameDataKey {
    std::string Key;
    T DefaultValue = {};
};
using StringKey = GameDataKey<std::string>;
using IntKey = GameDataKey<int>;
using FloatKey = GameDataKey<float>;
using BoolKey = GameDataKey<bool>;
template <class T>
using ListKey = GameDataKey<std::vector<T>>;

namespace GameDataKeys {

inline const ListKey<std::string> AvailableSkins{"AvailableSkins"}, SkinCards{"SkinCards"}, SkinLevels{"SkinLevels"};
inline const ListKey<int> NewSkins{"NewSkins"};
inline const StringKey HairSkinKey{"HairSkin"}, LowerBodySkinKey{"LowerBodySkin"}, UpperBodySkinKey{"UpperBodySkin"},
    FeetSkinKey{"feetSkin"}, WeaponSkinKey{"weaponSkin"};
inline const IntKey Skins{"Skins"};

inline const IntKey LastLocation{"LastLocation"}, PlayerLevel{"PlayerLevel", 1}, ChestWins{"ChestWins"},
    GamesInSession{"GamesInSession"};
inline const ListKey<int> ArenaProgress{"ArenaProgress"};
inline const IntKey MoneyPerWin{"MoneyPerWin"}, MoneyPerLose{"MoneyPerLose"}, TrophiesPerWin{"TrophiesPerWin"},
    TrophiesPerLose{"TrophiesPerLose"}, CurrentArena{"CurrentArena"};

inline const IntKey Avatar{"PlayerAvatar"};
inline const StringKey Nickname{"PlayerName"};
inline const BoolKey MusicEnables{"MusicEnabled", true}, HapticEnables{"HapticEnables", true},
    FirstLaunch{"FirstLaunch", true}, GuideFinished{"GuideFinished"};

// The tournament board.
inline const StringKey K_START{"TLB_START_UTC"}, K_END{"TLB_END_UTC"}, K_LAST{"TLB_LAST_SEEN_UTC"};
inline const IntKey K_PCUPS{"K_PLAYER_CUPS"};
inline const ListKey<int> K_BCUPS{"TLB_BOT_CUPS"}, K_BICONS{"TLB_BICONS"};
inline const IntKey K_DeltaTrophies{"K_DeltaTrophies"}, K_LastPlayerRank{"K_LastPlayerRank"};

inline const BoolKey SkinScreenOpened{"SkinScreenOpened"}, RankScreenOpened{"RankScreenOpened"};
inline const IntKey CurrentUpgradeTreeID{"CurrentUpgradeTreeID"}, TreeColumn0{"TreeColumn0", -1},
    TreeColumn1{"TreeColumn1", -1}, TreeColumn2{"TreeColumn2", -1};
inline const IntKey DMGLevel{"DamagLevel"}, HPLevel{"HPLevel"}, LuckLevel{"LuckLevel"};

}  // namespace GameDataKeys
}  // namespace game
