#pragma once
// The preview draws the player's wall into a texture for the wall screen, and tells where each slot lies in the picture.
// Its rig stands far below the scene. Its camera is disabled and draws only after a change, so a still wall costs
// nothing.
//
// The preview's space is that of the wall's layout with every x halved. Viewport points run from (0, 0) at the lower
// left of the picture to (1, 1). A pan is a move of the camera along its own x and y axes, in metres.
#include <array>
#include <memory>
#include <vector>

#include "engine/render/render_texture.h"
#include "engine/scene/component.h"
#include "engine/space/rotation.h"
#include "engine/ui/rect.h"
#include "game/names.h"
#include "game/screens/wall/preview/block_settling.h"

namespace engine {
class Camera;
class Material;
}  // namespace engine

namespace game {

class BlockWall;
class WallManager;
class WallPreviewMeshes;
struct WallBuildState;

class WallPreview : public Component {
    REFLECTED(WallPreview, Component)

public:
    static constexpr vec3 RigOrigin{0, -600, 0};
    static constexpr float PresentationWidth = 0.5f;
    static constexpr float CameraPitch = 18, CameraYaw = 10;  // degrees
    static constexpr float GridSpacing = 0.9f, GridOpacity = 0.3f;
    static constexpr Color Background{0.2f, 0.43f, 0.68f, 1};

    Event<> FramingChanged;  // The zoom, the pan or the framing has changed.
    float MaxZoom = 3;

    WallPreview();
    ~WallPreview() override;

    static WallPreview& Create(int width, int height);  // pixels
    // Returns whether there is a new texture. The view then shows the whole wall again.
    bool Resize(int width, int height);

    Camera& GetCamera() const;
    BlockWall* Wall() const;
    RenderTexture* GetTexture() const { return _texture.get(); }
    int RenderCount() const { return _renderCount; }  // It also counts without a screen.

    // ---- what is shown

    // The view is reset when the state makes the preview show other columns.
    void Rebuild(const WallBuildState& state);
    // Puts glass boxes on the slots that are empty or have a job.
    void SyncGhost(WallManager& manager);
    void ClearGhost();
    // The block of this slot appears a little squashed and eases to its full height.
    void SettleClaim(int column, int row);

    // Columns up to this distance from the middle are shown. All previews of a run share the value, which is that of
    // the latest Rebuild.
    static int ShownDistance();
    static bool IsShown(int column);
    static std::vector<glm::ivec2> ShownSlots();  // column and row
    static Rect PreviewSlotRect(int column, int row);
    static vec3 PresentationPoint(const vec3& point) { return {point.x * PresentationWidth, point.y, point.z}; }
    static Rect CanonicalBounds();  // around the shown slots
    static float PreviewDepth();
    static float FrontDepth();  // z of the glass's front, on which the slots are measured

    // ---- the view

    float Zoom() const { return _zoom; }
    vec2 Pan() const { return _pan; }
    void SetView(float zoom, vec2 pan);
    vec2 ViewSizeAt(float zoom) const;  // metres that are seen at the distance of the wall
    vec2 ViewSize() const { return ViewSizeAt(_zoom); }
    vec2 ClampPan(vec2 pan, float zoom) const;
    vec2 ClampPan(vec2 pan) const { return ClampPan(pan, _zoom); }
    // Returns the change of the pan that puts what is now seen at `from` at `to`, once the zoom is the given one. Both
    // are offsets from the middle of the picture, -0.5 to 0.5.
    vec2 GesturePan(vec2 from, vec2 to, float zoom) const;
    vec2 PanToSlot(int column, int row) const;

    // ---- where the slots are

    vec3 SlotCameraCenter(int column, int row) const;
    // `x` and `y` are shares of the slot's front face. The z of a viewport point is its distance from the camera.
    vec3 SlotViewportPoint(int column, int row, float x, float y) const;
    vec2 SlotFrontViewportSize(int column, int row) const;
    // Bit 0 of the corner chooses the right edge, bit 1 the upper edge, and bit 2 the back face.
    vec3 SlotViewportCorner(int column, int row, int corner) const;
    Rect SlotViewportRect(int column, int row) const;

protected:
    void OnLateUpdate() override;
    void OnDestroy() override;

private:
    void Init(int width, int height);
    void CreateTexture(int width, int height);
    void CreateCamera();
    void FitCanonical();
    void ApplyCamera();
    void ShowFraming();
    void Render();
    float Aspect() const;
    float ScreenPixel() const;  // wall_preview_meshes.h
    vec3 ToViewport(const vec3& point) const;
    std::vector<Mesh*> WallMeshes() const;

    Ref<Camera> _camera;
    Ref<BlockWall> _wall;
    std::unique_ptr<RenderTexture> _texture;
    std::unique_ptr<Material> _material;
    std::unique_ptr<WallPreviewMeshes> _meshes;
    BlockSettling _settling;
    int _renderCount = 0;

    float _zoom = 1;
    vec2 _pan{0};
    float _fitDistance = 0;  // from the camera to _fitCenter, along the view
    float _fitTan = 0;       // of half the vertical field of view at zoom 1
    vec3 _fitCenter{0};
    vec2 _fitShift{0};  // the pan that centres the framed box
    quat _fitRotation = NoRotation;
    std::array<vec3, 8> _fitCorners{};  // of the framed box, from _fitCenter along the camera's axes
    bool _fitted = false;
};

}  // namespace game
