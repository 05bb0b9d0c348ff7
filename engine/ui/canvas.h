#pragma once
// A canvas shows the user interface below it. A root canvas has the size of the screen in units of the reference screen
// (1080 x 1920; a longer or wider screen has more units that way). A camera draws it, or it lies over all cameras. A
// canvas further down gives its part of the tree another place in the drawing order.
//
// An orthographic camera of a canvas is set to see just that canvas, on which 100 units are one metre of the world.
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
        Screen,  // fills the screen, in front of its camera if it has one
        World,   // stands in the world, where its transform is
    };

    // Returns the canvas on or above the object, or null.
    static Canvas* FindAbove(const SceneObject& object);
    const Canvas& GetRoot() const;
    bool IsRoot() const;

    Camera* GetCamera() const { return _camera.Get(); }  // null: it lies over all cameras
    void SetCamera(Camera* camera);
    // Pixels in one unit of a canvas that fills a screen of this size.
    static float GetScaleFor(glm::vec2 pixels);
    float GetScaleFactor() const { return GetRoot()._scaleFactor; }  // pixels of the screen in one unit

    // ---- The drawing order follows from the layer, then the order, and then the place in the tree.

    int GetSortingLayer() const;
    int GetSortingOrder() const;  // that of the canvas above, unless this one overrides it
    bool OverridesSorting() const { return _overridesSorting || IsRoot(); }
    void SetSorting(int layer, int order);  // overrides that of the canvas above
    void InheritSorting();                  // ends the override

    // While this is off, fingers don't reach what lies directly on this canvas.
    bool CatchesPointers() const { return _catchesPointers; }
    void SetCatchesPointers(bool catches);

    // Returns the matrix that turns a point (x, y, 1) of the rectangle's plane into (pixel x, pixel y, 1) * w.
    glm::mat3 GetToPixels(const RectTransform& rect) const;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Ui;
    void FitToScreen();  // does nothing unless it is a root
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
