/*
 * Builds one wall from the default layout and lets the user damage it with a chosen tool, seen
 * from a chosen view. A button press changes `_level`, `_tool` or `_view`, and Refresh then
 * derives the camera's pose, the captions and the status from them. A tap becomes a ray, Shoot
 * finds where it meets the wall's face, and the wall takes the hit there. After the start only a
 * change of level builds the wall again, so damage outlasts a change of tool or view.
 */
#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"
#include "engine/space/rotation.h"
#include "engine/ui/controls.h"
#include "engine/ui/label.h"
#include "engine/ui/pointers.h"
#include "game/walls/blocks/block_wall.h"
#include "game/walls/match/wall_collapse_fx.h"
#include "game/walls/mesh/wall_assets.h"
#include "game/walls/wall_shot.h"

namespace game {

// Shows one block wall. It lies over the whole screen: a tap shoots, and a drag moves along the wall.
class WallViewer : public Component, public IClickHandler, public IDragHandler {
    REFLECTED(WallViewer, Component, IClickHandler, IDragHandler)
    static void Describe(Fields<WallViewer>& fields) {
        FIELDS(_wall, _camera, _views, _status, _levelButton, _weaponButton, _viewButton);
    }

    struct View {
        static void Describe(Fields<View>& fields) { FIELDS(name, position, target, fieldOfView); }

        std::string name;
        vec3 position{0}, target{0};
        float fieldOfView = 60;
    };
    // No weapon leaves a crater in wood, so the viewer has a tool for it.
    enum Tool { Rifle, Shotgun, Rocket, Crater, ToolCount };
    // The names are indexed by Tool, so both lists must keep the same order. ToolCount is no tool,
    // it only closes the cycle.
    static constexpr std::string_view ToolNames[] = {"Rifle", "Shotgun", "Rocket", "Crater"};
    static constexpr int Pellets = 8;
    static constexpr float PelletSpread = 0.55f, MetresPerPixel = 0.01f, WallReach = 9;

    void OnStart() override {
        OnPush(*_levelButton, [this] {
            // Levels run from 1 to the maximum and wrap round: with a maximum of 3, level 3 gives
            // 3 % 3 + 1 = 1.
            _level = _level % WallBuildState::MaxState() + 1;
            BuildWall();
        });
        OnPush(*_weaponButton, [this] { _tool = static_cast<Tool>((_tool + 1) % ToolCount); });
        OnPush(*_viewButton, [this] { _view = (_view + 1) % _views.size(); });
        BuildWall();
        Refresh();
    }

    void OnPush(PushButton& button, std::function<void()> action) {
        WhileAlive(button.OnPushed.Subscribe([this, action] {
            action();
            Refresh();
        }));
    }

    void OnClick(PointerEvent& event) override {
        const Ray ray = _camera->ScreenToRay(event.position);
        // This is called once for each tap and not for each pellet, so that all 8 pellets belong
        // to one blast.
        WallHitContext::BeginBlast();
        if (_tool != Shotgun) Shoot(ray, vec2(0));
        for (int pellet = 0; _tool == Shotgun && pellet < Pellets; ++pellet)
            Shoot(ray, PelletSpread * vec2(_random.Range(-1.f, 1.f), _random.Range(-1.f, 1.f)));
        Refresh();
    }

    void OnDrag(PointerEvent& event) override {
        // The sign follows the side that the camera looks from. When its right is +x, a drag of
        // 100 pixels to the right shifts it by -1 metre, so the wall seems to follow the pointer.
        const float toWorld = _camera->GetTransform().GetRight().x > 0 ? MetresPerPixel : -MetresPerPixel;
        _shift = std::clamp(_shift - event.delta.x * toWorld, -WallReach, WallReach);
        Refresh();
    }

    void BuildWall() {
        const WallLayout& layout = WallLayout::Default();
        WallBuildState state(layout.SlotCount());
        std::ranges::fill(state.Slots, _level);
        WallCollapseFX::Clear();
        _wall->MergeColumns = true;
        _wall->Build(layout, state, false, WallAssets::BlockMaterial());
    }

    // The wall stands at the origin, so its space is the world's.
    void Shoot(const Ray& ray, const vec2& stray) {
        // A ray towards negative z meets the face at +Depth / 2, any other the one at -Depth / 2.
        // The stray is added after the hit and only in x and y, so pellets stay on the plane of
        // that face.
        const float face = ray.direction.z < 0 ? 1 : -1;
        const auto distance = Plane{WorldForward, face * _wall->Layout().Depth / 2}.Hit(ray);
        if (!distance) return;
        const vec3 point = ray.At(*distance) + vec3(stray, 0);
        // The crater must branch off before the cast below, which relies on the first three tools
        // having the values of their WallWeapon counterparts.
        if (_tool == Crater)
            _wall->StampScopeScar(point, face, WallMaterial::Wood);
        else
            _wall->ApplyImpact(_wall->BlockAt(point), point, WorldForward * -face, static_cast<WallWeapon>(_tool));
    }

    void Refresh() {
        const View& view = _views[_view];
        _camera->fieldOfView = view.fieldOfView;
        _camera->GetTransform().SetPosition(view.position + WorldRight * _shift);
        // The rotation ignores the shift, so a drag slides the camera along the wall without
        // turning it.
        _camera->GetTransform().SetRotation(LookRotation(view.target - view.position));

        const auto caption = [](PushButton& button, std::string_view text) {
            button.GetObject().GetComponentInChildren<Label>()->SetText(std::string(text));
        };
        caption(*_levelButton, "Level " + std::to_string(_level));
        caption(*_weaponButton, ToolNames[_tool]);
        caption(*_viewButton, view.name);
        const auto isAny = [&](auto test) { return std::ranges::any_of(_wall->Blocks(), test); };
        // Broken blocks are tested first, so a wall with both broken and damaged blocks reads
        // "Breached".
        _status->SetText(isAny(&WallBlock::Broken) ? "Breached" : isAny(&WallBlock::IsDamaged) ? "Hurt" : "Whole");
    }

    Ref<BlockWall> _wall;
    Ref<Camera> _camera;
    std::vector<View> _views;
    Ref<Label> _status;
    Ref<PushButton> _levelButton, _weaponButton, _viewButton;

    int _level = 1;
    Tool _tool = Rifle;
    size_t _view = 0;
    float _shift = 0;  // of the camera along the wall, in metres
    RandomStream _random{1};
};
REGISTER(WallViewer)

}  // namespace game
