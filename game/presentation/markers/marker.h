#pragma once
// A marker sits over its target while that is on the screen. Otherwise it sits at the border and points toward it.

#include <memory>

#include "game/presentation/markers/marker_target.h"
#include "game/presentation/markers/screen_limits.h"

namespace engine {
class Image;
class RectTransform;
}  // namespace engine

namespace game {

class Marker : public Component {
    REFLECTED(Marker, Component)
    static void Describe(Fields<Marker>& fields);

public:
    void Initialize(Camera* camera, std::shared_ptr<IScreenLimits> screenLimits);

    const std::string& TargetId() const { return _targetId; }
    void SetTargetId(std::string id) { _targetId = std::move(id); }
    void SetVisibilityHandler(IVisibilityHandler* handler) { _targetVisibilityHandler = handler; }
    void SetMarkerColor(const Color& color);
    void SetIconActive(bool isActive);
    void SetIconColor(const Color& color);
    void SetIconSprite(Sprite* sprite);
    void SetRotateIcon(bool rotateIcon) { _rotateIcon = rotateIcon; }

protected:
    void OnLateUpdate() override;

private:
    // The pixels between which the marker's centre stays.
    struct Dimensions {
        float ImageWidth = 0, ImageHeight = 0;
        std::shared_ptr<IScreenLimits> ScreenLimits;

        glm::vec2 Min() const;
        glm::vec2 Max() const;
    };

    glm::vec2 GetScreenPosition(VisibilityState state) const;
    glm::vec3 GetAngles(VisibilityState state, glm::vec2 position) const;

    Ref<RectTransform> _rectTransform;
    Ref<Transform> _iconTransform;
    Ref<Image> _iconImage, _image;
    glm::vec3 _angleWhenVisible{0};  // Euler angles
    glm::vec3 _deltaAngle{0};        // the Euler angles with which the picture points to the right
    Ref<IVisibilityHandler> _targetVisibilityHandler;
    Ref<Camera> _camera;
    bool _initialized = false;
    bool _rotateIcon = false;
    Dimensions _dimensions;
    std::string _targetId;
};

}  // namespace game
