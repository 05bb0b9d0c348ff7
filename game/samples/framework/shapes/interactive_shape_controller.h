#pragma once
// A shape is a flat pile of material that units absorb and dig. It keeps the material in a grid of cells: red is what
// can still be absorbed, and alpha is what hasn't been dug. Only the part of a value above one half counts.
#include <filesystem>
#include <vector>

#include "engine/render/renderer.h"
#include "game/samples/framework/shapes/interactive_shapes_manager.h"
#include "game/samples/framework/shapes/shape_file.h"
#include "game/samples/framework/shapes/shape_mask.h"
#include "game/samples/framework/shapes/shape_picture.h"

namespace game {

struct PixelData {
    vec3 Position;  // column, 0, row
    int Index;      // column + row * width
};

class InteractiveShapeController : public ShapesMember<InteractiveShapeController> {
    REFLECTED(InteractiveShapeController, ShapesMember<InteractiveShapeController>)
    static void Describe(Fields<InteractiveShapeController>& fields);

public:
    // These two are raised in every frame.
    Event<float> OnShapeAbsorptionRelatedValue;   // the share that is absorbed
    Event<float, float> OnShapeAbsorptionValues;  // (absorbed, total)
    Event<> OnAllShapeAbsorbed;

    engine::Bounds Bounds() const;  // in the world
    bool IsComplete() const { return _isComplete; }

    // A shape is active while any unit overlaps it, and saves itself when that ends. A complete shape ignores the call.
    void SetActive(bool isActive);
    // The unit absorbs what is below it. The result is false for a complete shape, and for a unit that is too weak;
    // that one is slowed instead.
    bool Process(ShapeAbsorptionController& absorber);
    // Sets the SpeedMultiplierAttribute in the unit's VariablesTag: 1 on bare ground, 0 on full material.
    void CalculateSpeedLimit(ShapeAbsorptionController& absorber);
    bool CheckDig(ShapeAbsorptionController& absorber);
    float Dig(ShapeAbsorptionController& absorber);  // Returns the amount that was dug.

    // Shapes with the same mask share one file.
    std::filesystem::path SaveFilePath() const;
    Task<> Save();
    void ClearSaveData() const;

    // The shape's outline lights up twice.
    void ShowCutout();

protected:
    void OnCreate() override;
    void OnLateUpdate() override;
    void OnDisable() override;
    void OnAppPause(bool isPaused) override;
    void OnDestroy() override { _file.Close(); }

private:
    using Absorbers = std::vector<Ref<ShapeAbsorptionController>>;
    struct Box {
        vec3 center{0}, extents{1};  // The extents are half of the size.

        static void Describe(Fields<Box>& fields);
    };
    // The unit's place on the grid, measured in cells.
    struct WorkArea {
        vec3 center;
        vec3 stride;  // It points forward and is a third of the radius long.
        float radius;

        vec3 Rear() const { return center - stride * 1.5f; }
        float GetDigDepth(const vec3& cell) const;
    };

    void AfterRead();

    void SetUpPlanes();
    void FillFromMask();
    void Load();

    // Fills `_pixelsList` with the cells below the unit.
    WorkArea GetWorkArea(const ShapeAbsorptionController& absorber);
    bool IsStrongEnough(const ShapeAbsorptionController& absorber) const;
    void Absorb(const WorkArea& area);
    float GetAbsorbedShare() const;
    void RaiseProgress() const;
    Task<> CheckAbsorption();
    // These units have the mark of absorbing from now on, and no others that had it from this shape.
    void MarkAbsorbing(const Absorbers& units);

    Task<> PulseCutout();
    void SetCutoutAlpha(float alpha) const;

    int level = 0;             // the AbsorptionLevelAttribute that a unit needs
    float digThreshold = 100;  // A unit digs only where it would lower the cells by this much in all.
    Box bounds;                // relative to the shape's position
    float density = 0.1f;      // metres from one cell to the next
    Ref<Renderer> shapePlaneRenderer, cutoutPlaneRenderer;  // Their meshes are 2 by 2 metres.
    Ref<Material> morphMaterial, grayscaleToNormalMaterial;
    Ref<ShapeMask> maskTexture;

    Absorbers _gaining;  // the units that have absorbed something since the last check
    Absorbers _marked;
    bool _isActive = false, _isComplete = false;
    float _totalAmount = 0, _absorptionAmount = 0;
    float _digAmount = 0, _previousDigAmountValue = 0;
    SequenceId _absorptionRoutine = 0, _cutoutRoutine = 0;

    glm::ivec2 _textureSize{0};
    std::vector<Color> _shapeColors;
    std::vector<PixelData> _pixelsList;
    ShapeFile _file{_shapeColors};
    ShapePicture _picture;
};

}  // namespace game
