// Writes the silhouettes of the fighter as he hides: content/opponents/BotScanBackup.txt. To be run again when the
// figure or its way to hide has changed:
//
//     cmake --build --preset dev --target scan_poses && build/dev/scan_poses content/opponents/BotScanBackup.txt
#include <iostream>
#include <vector>

#include "engine/animation/animator.h"
#include "engine/application.h"
#include "engine/base/files.h"
#include "engine/base/numbers.h"
#include "engine/content/content.h"
#include "engine/content/content_folder.h"
#include "engine/physics/physics_world.h"
#include "engine/scene/scene_object.h"
#include "game/core/layers.h"

using namespace engine;
using game::BodyLayer;

namespace {

// One cell of the grid is 1/16 m wide, so the 32 columns and 34 rows of the scan cover 2 m by
// 2.125 m.
constexpr float Resolution = 16;  // pixels per metre
constexpr int Eyes = 4;           // rows that he shows when he peeks over his cover
// Each height comes once for either side. The poses are written in this order.
constexpr vec2 Postures[] = {{-1, 1},     {1, 1},     {-1, 0.4f},   {1, 0.4f},
                             {-1, -0.3f}, {1, -0.3f}, {-1, -0.55f}, {1, -0.55f}};

// All postures use the same animator, so each scan starts from the pose the last one left. The 60
// frames let the figure move into the new one before the rays are cast.
std::string Scan(Application& application, Animator& animator, vec2 posture) {
    animator.SetFloat("X", posture.x);
    animator.SetFloat("Y", posture.y);
    for (int i = 0; i < 60; ++i) application.Frame();

    // The rays start at cell centres: the first at x = -15.5 / 16 = -0.96875 and the last at
    // +0.96875, so the grid is centred on x = 0. Row 0 is the lowest, at y = 0.03125.
    const RayGrid view{.columns = 32,
                       .rows = 34,
                       .origin = vec3(-16 + 0.5f, 0.5f, 0) / Resolution + vec3(0, 0, 10),
                       .columnStep = {1 / Resolution, 0, 0},
                       .rowStep = {0, 1 / Resolution, 0},
                       .direction = {0, 0, -1}};
    const GridBits body = application.physics->CastGrid(view, LayerBit(BodyLayer));
    int left = view.columns, right = -1, top = -1;
    for (int row = 0; row < view.rows; ++row)
        for (int column = 0; column < view.columns; ++column)
            if (body.Get(column, row)) {
                left = std::min(left, column);
                right = std::max(right, column);
                top = row;
            }
    // With left 10, right 21 and top 29, the width is 12 cells or 0.75 m. The height is 30 - 4 =
    // 26 cells or 1.625 m, as the rows of the eyes are cut off at the top.
    const int width = right - left + 1, height = top + 1 - Eyes;

    std::string pixels;
    // Rows are listed from the lowest up. Separators go before an entry, not after it, because
    // JSON allows no trailing comma.
    for (int row = 0; row < height; ++row) {
        pixels += row ? ",\n            " : "";
        for (int column = left; column <= right; ++column)
            pixels += std::string(column > left ? ", " : "") + (body.Get(column, row) ? "true" : "false");
    }
    return "{\n            \"moveDirection\": { \"x\": " + ToText(posture.x) + ", \"y\": " + ToText(posture.y) +
           " }, \"worldWidth\": " + ToText(static_cast<float>(width) / Resolution) +
           ", \"worldHeight\": " + ToText(static_cast<float>(height) / Resolution) +
           ",\n            \"pixelWidth\": " + std::to_string(width) + ", \"pixelHeight\": " + std::to_string(height) +
           ", \"resolution\": " + ToText(Resolution) + ", \"pixels\": [\n            " + pixels + "\n        ] }";
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 2) {
        std::cerr << "usage: scan_poses FILE\n";
        return 1;
    }
    Application application{{.data = {}, .content = GetContentFolder()}};
    SceneObject& fighter = SceneObject::Instantiate(Content::Load<SceneObject>("figures/physical"));
    Animator& animator = *fighter.GetComponent<Animator>();
    animator.SetController(&Content::Load<AnimatorController>("figures/duel"));

    // The loop knows the first pose by its value, so that pair must not occur again in Postures,
    // or a comma would be missing.
    std::string text = "{\n    \"poses\": [";
    for (const vec2 posture : Postures)
        text += std::string(posture == Postures[0] ? "\n        " : ", ") + Scan(application, animator, posture);
    // The file is replaced only after every posture has been scanned.
    ReplaceFile(arguments[1], text + "\n    ]\n}\n");
}
