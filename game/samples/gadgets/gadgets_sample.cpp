// These components set the exhibits of the sample `gadgets` in motion.
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "game/combat/combat_attributes.h"
#include "game/core/utilities/movement_math.h"
#include "game/devtools/vibration_test.h"
#include "game/figures/devices/device.h"
#include "game/figures/effects.h"
#include "game/items/characters/character_attribute.h"
#include "game/samples/gadgets/level_tools.h"
#include "game/samples/gadgets/scene_gadgets.h"
#include "game/services/device/haptic.h"
#include "game/ui/buttons/button.h"
#include "game/ui/widgets/auto_scroller.h"
#include "game/ui/widgets/reward_panel.h"
#include "game/ui/widgets/size_fitters.h"

namespace game {

// The sample's buttons call this component.
class GadgetsControls : public Component {
    REFLECTED(GadgetsControls, Component)
    static void Describe(Fields<GadgetsControls>& fields) {
        FIELDS(_laser, _lamp, _character, _characters, _patient, _vibration);
        fields.Call<&GadgetsControls::NextCharacter>("NextCharacter").Call<&GadgetsControls::SwitchLamp>("SwitchLamp");
        fields.Call<&GadgetsControls::Heal>("Heal").Call<&GadgetsControls::Vibrate>("Vibrate");
    }

protected:
    void OnStart() override {
        _laser->ActivateLaser(true);
        _lamp->Activate(*_character);
    }

private:
    void NextCharacter() {
        _shown = (_shown + 1) % _characters.size();
        RequireAttribute<CharactersTag, CharacterAttribute>(*_character)->SetValue(_characters[_shown]);
    }

    // The lamp is raised while it shines.
    void SwitchLamp() {
        _lamp->Use();
        if (HasAnyEffect<ShineEffectAttribute>(*_lamp))
            _lamp->AddAttribute<EffectsTag, AimEffectAttribute>();
        else
            _lamp->RemoveAttribute<EffectsTag, AimEffectAttribute>();
    }

    // Nobody hurts the patient, so he first loses what he gets back.
    void Heal() {
        auto& health = *RequireAttribute<CharacteristicsTag, HealthAttribute>(*_patient);
        health.DecreaseValue(1);
        health.IncreaseValue(1);
    }

    void Vibrate() {
        constexpr int Patterns = static_cast<int>(Haptic::Impact::Soft) + 1;
        _vibration->TestVibration(_vibrations++ % Patterns);
    }

    Ref<Laser3D> _laser;
    Ref<Device> _lamp;
    Ref<IAttributable> _character, _patient;
    std::vector<UIDRef<CharactersConfig>> _characters;
    Ref<VibrationTest> _vibration;
    size_t _shown = 0;
    int _vibrations = 0;
};
REGISTER(GadgetsControls)

// The buttons of the sample's page of widgets call this component.
class WidgetsControls : public Component {
    REFLECTED(WidgetsControls, Component)
    static void Describe(Fields<WidgetsControls>& fields) {
        FIELDS(_rewardPanel, _scroller, _gridFitter, _choices);
        fields.Call<&WidgetsControls::ShowReward>("ShowReward").Call<&WidgetsControls::ScrollOn>("ScrollOn");
        fields.Call<&WidgetsControls::Close>("Close");
    }

protected:
    void OnStart() override {
        _gridFitter->FitToContent(CountChildren(_gridFitter->GetObject()));
        for (const auto& choice : _choices)
            WhileAlive(choice->OnButtonClick.Subscribe([](Button& clicked) { clicked.Select(); }));
    }

private:
    static int CountChildren(const SceneObject& object) { return static_cast<int>(object.GetChildren().size()); }

    void Close() { GetObject().SetActive(false); }

    void ShowReward() {
        constexpr int Rank = 3, Reward = 250;
        _rewardPanel->Show(Rank, Reward);
    }

    void ScrollOn() { _scroller->CenterChildIndex(++_scrolls % CountChildren(_scroller->Content()->GetObject())); }

    Ref<RewardPanel> _rewardPanel;
    Ref<AutoScroller> _scroller;
    Ref<GridLayoutSizeFitter> _gridFitter;
    std::vector<Ref<Button>> _choices;
    int _scrolls = 0;
};
REGISTER(WidgetsControls)

// The unit walks from one point to the next, and shows a sign while it is inside a polygon.
class WalkerRoute : public AttributeHandler {
    REFLECTED(WalkerRoute, AttributeHandler)
    static void Describe(Fields<WalkerRoute>& fields) { FIELDS(_points, _polygon, _sign); }

protected:
    void OnUpdate() override {
        constexpr float Reach = 0.5f;  // metres
        const vec3 position = GetTransform().GetPosition();
        const vec2 place(position.x, position.z), way = _points[_next] - place;
        if (glm::length(way) < Reach) _next = (_next + 1) % _points.size();
        _attributable->SetValue<VariablesTag, MoveDirectionAttribute>(Normalize(vec3(way.x, 0, way.y)));
        _sign->SetActive(GeometryUtils::IsPointInPolygon(place, _polygon));
    }

private:
    std::vector<vec2> _points, _polygon;  // x and z of the world
    Ref<SceneObject> _sign;
    size_t _next = 0;
};
REGISTER(WalkerRoute)

// The component builds a relief. Each grid is a layer, and each cell a block as high as its value times the thickness.
class MatrixRelief : public Component {
    REFLECTED(MatrixRelief, Component)
    static void Describe(Fields<MatrixRelief>& fields) { FIELDS(_matrices, _block); }

protected:
    void OnStart() override {
        for (int y = 0; y < _matrices->height; ++y)
            for (int x = 0; x < _matrices->width; ++x) BuildColumn(x, y);
    }

private:
    void BuildColumn(int x, int y) const {
        float top = 0;
        for (int layer = 0; layer < std::ssize(_matrices->matrices); ++layer) {
            const float height = _matrices->Get(layer, x, y) * _matrices->matrices[layer].thickness;
            if (height <= 0) continue;
            Transform& block = SceneObject::Instantiate(*_block, &GetObject()).GetTransform();
            block.SetLocalPosition(vec3(x, top, y));
            block.SetLocalScale({1, height, 1});
            top += height;
        }
    }

    Ref<LevelMatricesSO> _matrices;
    Ref<SceneObject> _block;  // It is a cube of one metre that stands on its origin.
};
REGISTER(MatrixRelief)

}  // namespace game
