#pragma once
// What a screen hangs on. A canvas at the top of its tree has the size of the screen in units of the reference screen
// (1080 x 1920; a longer or wider screen has more units that way), and is drawn by a camera or over everything. A canvas
// further down gives its part of the tree its own place in the drawing order.
//
// 100 units are one unit of the world on a canvas that an orthographic camera draws: the camera is set to see just that.
#include <glm/mat3x3.hpp>

#include "engine/ui/ui_component.h"

namespace engine {

class Camera;

class Canvas : public UiComponent {
    REFLECTED(Canvas, UiComponent)
    static void Describe(Fields<Canvas>& fields);

public:
    static constexpr glm::vec2 ReferenceSize{1080, 1920};
    static constexpr float UnitsPerWorldUnit = 100;

    enum class Place : uint8_t {
        Screen,  // fills the screen; with a camera, it lies before that one
        World,   // stays where its transform is, for the camera
    };

    // The canvas on or above an object; none when there is none.
    static Canvas* FindAbove(const SceneObject& object);
    const Canvas& GetRoot() const;
    bool IsRoot() const;

    Camera* GetCamera() const { return _camera.Get(); }  // of the root canvas; none: over everything
    void SetCamera(Camera* camera);
    float GetScaleFactor() const { return GetRoot()._scaleFactor; }  // pixels of the screen in one unit

    // ---- drawing order: first the layer counts, then the order, then the place in the tree

    int GetSortingLayer() const;
    int GetSortingOrder() const;  // of the canvas above, unless this one overrides it
    bool OverridesSorting() const { return _overridesSorting || IsRoot(); }
    void SetSorting(int layer, int order);  // and override
    void InheritSorting();                  // take that back

    // Whether fingers feel what lies directly on this canvas.
    bool CatchesPointers() const { return _catchesPointers; }
    void SetCatchesPointers(bool catches);

    // From a point in a rectangle's own plane to pixels: (x, y, 1) becomes (x, y, 1) * w.
    glm::mat3 GetToPixels(const RectTransform& rect) const;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Ui;
    void FitToScreen();  // when it is a root
    glm::mat4 GetWorldToPixels() const;

    Place _place = Place::Screen;
    Ref<Camera> _camera;
    float _distance = 10;  // from the camera
    int _layer = 0, _order = 0;
    bool _overridesSorting = false;
    bool _catchesPointers = true;
    float _scaleFactor = 1;
};

}  // namespace engine
