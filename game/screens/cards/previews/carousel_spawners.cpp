/*
 * Borrows a carousel from the AssetsManager and shows its preview texture in an image. Both
 * spawners go through ShowCarousel, which gives back the old carousel, waits for a new one and
 * makes the image visible; only then does WeaponPreviewSpawner fill it with its list. The carousel
 * is released when the spawner is disabled, so Setup has to be called again after that.
 */
#include "game/screens/cards/previews/carousel_spawners.h"

#include "engine/base/register.h"
#include "engine/ui/groups.h"
#include "engine/ui/image.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/utilities/collections.h"
#include "game/items/items_config.h"
#include "game/items/weapon_kind.h"
#include "game/services/assets/assets_manager.h"

namespace game {

REGISTER(CarouselSpawner)
REGISTER(WeaponPreviewSpawner)
REGISTER(StarterPackPreviewSpawner)

std::vector<const ItemData*> InCarouselOrder(const std::vector<const ItemData*>& weapons) {
    return SortedBy(weapons, [](const ItemData* weapon) {
        // Pairs compare by kind first. The minus puts the stronger first: powers 30 and 50 become
        // -30 and -50, and 50 leads.
        return std::pair(GetWeaponKind(*weapon).value_or(WeaponKind::Rifle),
                         -weapon->GetValue<CharacteristicsTag, PowerAttribute>());
    });
}

void CarouselSpawner::Describe(Fields<CarouselSpawner>& fields) { FIELDS(_renderImage, _previewContainerContract); }

AlphaGroup* CarouselSpawner::CanvasGroup() {
    if (!_canvasGroup) _canvasGroup = GetComponent<AlphaGroup>();
    return _canvasGroup.Get();
}

void CarouselSpawner::SetAlpha(float alpha) {
    if (AlphaGroup* group = CanvasGroup()) group->SetAlpha(alpha);
}

void CarouselSpawner::OnEnable() {
    UiElement::OnEnable();
    if (!_isShown) SetAlpha(0);
}

void CarouselSpawner::OnDisable() {
    UiElement::OnDisable();
    ReleaseCarousel();
}

void CarouselSpawner::ReleaseCarousel() {
    _isShown = false;
    // The member is emptied before the release, so a repeated call finds nothing to release.
    if (const auto carousel = std::exchange(_previewContainer, nullptr)) carousel->Release();
}

Task<PreviewCarouselContainer*> CarouselSpawner::ShowCarousel() {
    ReleaseCarousel();
    // The number tells a late answer from the current one: if a second call makes _requests 2
    // while the first waits, the first finds 1 instead of 2 and releases its carousel.
    const int request = ++_requests;
    _assetsManager->EnqueueContract(_previewContainerContract);
    PreviewCarouselContainer* carousel = co_await _assetsManager->GetAsset(_previewContainerContract);
    if (!carousel) co_return nullptr;
    if (request != _requests || !GetObject().IsActive()) {
        carousel->Release();
        co_return nullptr;
    }

    _previewContainer = carousel;
    carousel->GetObject().SetParent(nullptr);
    _isShown = true;
    SetAlpha(1);
    _renderImage->SetTexture(carousel->PreviewTexture());
    co_return carousel;
}

Task<> WeaponPreviewSpawner::Setup(std::vector<int32_t> itemIds, bool withAnimations,
                                   std::function<void()> onComplete) {
    if (PreviewCarouselContainer* carousel = co_await ShowCarousel())
        carousel->SpawnAll(itemIds, withAnimations, std::move(onComplete));
}

void WeaponPreviewSpawner::UpdateVisible(int index) {
    if (PreviewCarouselContainer* carousel = GetCarousel()) carousel->UpdateVisible(index);
}

Task<> StarterPackPreviewSpawner::Setup() { co_await ShowCarousel(); }

}  // namespace game
