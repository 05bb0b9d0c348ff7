#pragma once
// A marker target is a thing of the world that can have a marker on the screen (markers_controller.h).

#include <string>

#include "engine/scene/component.h"
#include "engine/space/color.h"
#include "game/names.h"

namespace engine {
class Camera;
class Sprite;
}  // namespace engine

namespace game {

// The states are flags, and content writes a set of them as the sum of their numbers.
enum class VisibilityState : uint32_t { None = 0, Inactive = 1, Visible = 2, Invisible = 4, BehindCamera = 8 };

constexpr VisibilityState operator|(VisibilityState a, VisibilityState b) {
    return static_cast<VisibilityState>(static_cast<uint32_t>(a) | static_cast<uint32_t>(b));
}

class IVisibilityHandler {
public:
    virtual ~IVisibilityHandler() = default;
    virtual void Activate(Camera* camera) = 0;
    virtual void Deactivate() = 0;
    virtual VisibilityState GetState() const = 0;
    virtual Transform& CheckedPoint() const = 0;
};

// A point exactly on the border of the view counts as invisible. Without a camera the handler is inactive.
class VisibilityHandler : public Component, public IVisibilityHandler {
    REFLECTED(VisibilityHandler, Component, IVisibilityHandler)
    static void Describe(Fields<VisibilityHandler>& fields);

public:
    void Activate(Camera* camera) override;
    void Deactivate() override { _activated = false; }
    VisibilityState GetState() const override;
    Transform& CheckedPoint() const override { return *_checkedPoint; }

private:
    Ref<Transform> _checkedPoint;
    Ref<Camera> _camera;
    bool _activated = false;
};

class MarkerTarget : public Component {
    REFLECTED(MarkerTarget, Component)
    static void Describe(Fields<MarkerTarget>& fields);

public:
    // Returns whether it wants a marker now: its object is active, and its state is one of the considered ones.
    bool MustConsider() const;

    IVisibilityHandler& GetVisibilityHandler() const { return *_visibilityHandler; }
    const std::string& Id() const { return _id; }
    VisibilityState ConsideredStates() const { return static_cast<VisibilityState>(_consideredStates); }
    const Color& MarkerColor() const { return _markerColor; }
    bool ShowIcon() const { return _showIcon; }
    bool RotateIcon() const { return _showIcon && _rotateIcon; }
    const Color& IconColor() const { return _iconColor; }
    Sprite* IconSprite() const { return _iconSprite.Get(); }

    // A marker reads these when it appears.
    void SetId(std::string id) { _id = std::move(id); }
    void SetConsideredStates(VisibilityState states) { _consideredStates = static_cast<uint32_t>(states); }
    void SetMarkerColor(const Color& color) { _markerColor = color; }
    void SetShowIcon(bool showIcon) { _showIcon = showIcon; }
    void SetRotateIcon(bool rotateIcon) { _rotateIcon = rotateIcon; }
    void SetIconColor(const Color& color) { _iconColor = color; }
    void SetIconSprite(Ref<Sprite> sprite) { _iconSprite = std::move(sprite); }

private:
    Ref<IVisibilityHandler> _visibilityHandler;
    std::string _id;  // It is unique among the targets of a controller.
    uint32_t _consideredStates = static_cast<uint32_t>(VisibilityState::Invisible | VisibilityState::BehindCamera);
    Color _markerColor = Color::White;
    bool _showIcon = false;
    bool _rotateIcon = false;  // The icon turns with the marker.
    Color _iconColor = Color::White;
    Ref<Sprite> _iconSprite;
};

}  // namespace game
