#pragma once
// A carousel spawner loads a carousel when it is asked to, and shows it until it is disabled or asked again. An
// AlphaGroup on its object keeps the image invisible meanwhile.
#include "game/screens/cards/previews/preview_carousel_container.h"
#include "game/services/assets/asset_contract.h"
#include "game/ui/framework/ui_element.h"

namespace engine {
class AlphaGroup;
class RawImage;
}  // namespace engine

namespace game {

class AssetsManager;
class ItemData;

// Returns rifles first, then shotguns, then launchers, and the stronger of a kind first. What is no weapon counts as a
// rifle.
std::vector<const ItemData*> InCarouselOrder(const std::vector<const ItemData*>& weapons);

class CarouselSpawner : public UiElement {
    REFLECTED(CarouselSpawner, UiElement)
    static void Describe(Fields<CarouselSpawner>& fields);

public:
    AlphaGroup* CanvasGroup();  // or none

protected:
    void OnEnable() override;
    void OnDisable() override;

    // Returns the carousel that is now shown. It returns none, and hands the carousel back, when the spawner is inactive
    // or has been asked again by the time it arrives.
    Task<PreviewCarouselContainer*> ShowCarousel();
    PreviewCarouselContainer* GetCarousel() const { return _previewContainer.Get(); }

private:
    void Construct(Needs needs) { needs(_assetsManager); }
    void ReleaseCarousel();
    void SetAlpha(float alpha);

    Ref<RawImage> _renderImage;
    AddressableInstantiateContract<PreviewCarouselContainer> _previewContainerContract;

    AssetsManager* _assetsManager = nullptr;
    Ref<PreviewCarouselContainer> _previewContainer;
    Ref<AlphaGroup> _canvasGroup;
    bool _isShown = false;
    int _requests = 0;
};

// It shows a list of weapons, one at a time.
class WeaponPreviewSpawner : public CarouselSpawner {
    REFLECTED(WeaponPreviewSpawner, CarouselSpawner)
public:
    // The arguments are those of PreviewCarouselContainer::SpawnAll.
    Task<> Setup(std::vector<int32_t> itemIds, bool withAnimations, std::function<void()> onComplete = {});
    // Does nothing while no carousel is shown.
    void UpdateVisible(int index);
};

// It shows what the carousel's template holds.
class StarterPackPreviewSpawner : public CarouselSpawner {
    REFLECTED(StarterPackPreviewSpawner, CarouselSpawner)
public:
    Task<> Setup();
};

}  // namespace game
