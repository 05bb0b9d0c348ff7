#pragma once
// The grid of hairstyles, faces and emojis. Each of its tabs turns the preview's camera to what the tab changes.
#include "engine/space/math.h"
#include "game/screens/cards/card_grid.h"

namespace engine {
class RawImage;
}

namespace game {

class EventsManager;
class PreviewSpawner;

class CustomizationCardsController : public CardGrid {
    REFLECTED(CustomizationCardsController, CardGrid)
    static void Describe(Fields<CustomizationCardsController>& fields);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    struct TypeInfo {
        static void Describe(Fields<TypeInfo>& fields);

        Ref<game::Button> Button;
        Types Attributes;
        Ref<SceneObject> StateObject;    // shown while the tab is selected
        Ref<engine::RawImage> RawImage;  // A tab without one leaves the camera where it is.
        vec3 CameraPosition{0};          // in the world
        vec3 CameraRotation{0};          // Euler angles
    };
    enum class CameraMove { Instant, Animated };

    void Construct(Needs needs) { needs(_eventsManager); }
    void OnTypeSwitch(const Button& clicked, CameraMove move);

    Task<> RebuildCards() override;
    void NewHideAllCards() { HideTiles(_cardViews); }
    void EquipChange() override { NewCardUpdate(); }

    std::vector<TypeInfo> _buttons;
    Ref<PreviewSpawner> _previewSpawner;

    Tiles _cardViews, _emojiViews;

    EventsManager* _eventsManager = nullptr;
};

}  // namespace game
