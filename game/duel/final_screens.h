#pragma once
// The end of every duel: books what it has brought, shows that, and leads back to the menu.
#include "engine/base/map.h"
#include "engine/space/color.h"
#include "game/duel/final_screen_reward_tab.h"
#include "game/duel/match_booking.h"

namespace engine {
class Image;
}

namespace game {

class CasesManager;
class SceneLoading;

namespace Legacy {

class Collectables;
class LocationManager;

class FinalScreens : public Component {
    REFLECTED(FinalScreens, Component)
    static void Describe(Fields<FinalScreens>& fields);

public:
    // The first call decides: a connection that is lost after the last shot, or a tap on the way out, changes nothing.
    void Show(bool victory);

protected:
    void OnEnable() override;

private:
    void Construct(MatchBooking& matchBooking, CasesManager& casesManager, AdvertisementManager& advertisementManager,
                   TokensManager& tokensManager, SceneLoading& sceneLoading);

    Task<> Present(bool isVictory, MatchEarnings earnings);
    Task<> ShowEarnings(bool isVictory, MatchEarnings earnings);
    void ShowReward(FinalScreenRewardTab& tab, int32_t amount);
    std::vector<FinalScreenRewardTab*> FindCaseTabs() const;
    void OfferDouble(FinalScreenRewardTab& tab, int32_t itemId, const char* videoType);
    Task<> HideContinueForAMoment();
    Task<> Leave();

    Ref<SceneObject> _screen;
    Ref<Image> _background;
    Color _startBackColor, _finalBackColor;
    Ref<SceneObject> _winTopPanel, _loseTopPanel;
    Ref<FinalScreenRewardTab> _softCurrency, _hardCurrency, _bricks;
    Map<const Type*, Ref<FinalScreenRewardTab>> _cases;  // by the class of their rarity, in the order of appearance
    Ref<Button> _continue;
    Ref<Collectables> _collectables;
    Ref<LocationManager> _locationManager;

    MatchBooking* _matchBooking = nullptr;
    const CasesManager* _casesManager = nullptr;
    AdvertisementManager* _advertisementManager = nullptr;
    TokensManager* _tokensManager = nullptr;
    SceneLoading* _sceneLoading = nullptr;
    bool _isShown = false;
    bool _isTransitioningToMeta = false;
};

}  // namespace Legacy
}  // namespace game
