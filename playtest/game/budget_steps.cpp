// The steps that count what a picture costs.
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/render/graphics.h"
#include "playtest/script/finger_script.h"

namespace playtest {
namespace {

// What a cheap phone draws 60 times a second.
constexpr int MostCalls = 70, MostTriangles = 100'000;
// A block wall has as many faces as the player has built, so its triangles are counted apart.
constexpr std::string_view BlockShader = "wall_block";

// The check has to come before the call, because a host without takePicture has nothing to call.
// The counts are handed on by reference and describe the picture just taken, so callers read them
// at once.
const DrawCounts& DrawPicture(FingerScript& script, const Step& step) {
    if (!script.GetHost().takePicture) script.Fail(step, "only the program itself draws pictures");
    script.GetHost().takePicture({});
    return Graphics::Current().GetCounts();
}

// A call without a material has no shader to compare, so it counts as something other than a block
// wall. Calls with 900 triangles in wall_block, 300 in another shader and 200 without a material
// give 500.
int CountTrianglesBesidesBlocks(const DrawCounts& counts) {
    int triangles = 0;
    for (const DrawCall& call : counts.calls)
        if (!call.material || call.material->GetShader() != BlockShader) triangles += call.triangles;
    return triangles;
}

// Only the triangles leave the block walls out; their draw calls are still in the first number.
std::string Summarize(const DrawCounts& counts) {
    return Format("{0} draw calls, {1} triangles besides block walls", counts.calls.size(),
                  CountTrianglesBesidesBlocks(counts));
}

Task<> ExpectBudget(FingerScript& script, Step step) {
    const DrawCounts& counts = DrawPicture(script, step);
    // Both limits may be reached but not passed: 70 calls are fine, 71 fail.
    if (std::ssize(counts.calls) > MostCalls || CountTrianglesBesidesBlocks(counts) > MostTriangles)
        script.Fail(step, Summarize(counts) + "\n" + counts.Describe());
    Log::Info("[Drawing] " + Summarize(counts));
    co_return;
}

Task<> ExpectNoWorld(FingerScript& script, Step step) {
    const DrawCounts& counts = DrawPicture(script, step);
    // One call with a renderer is enough to fail the step.
    if (std::ranges::any_of(counts.calls, [](const DrawCall& call) { return bool(call.renderer); }))
        script.Fail(step, "the world is drawn\n" + counts.Describe());
    co_return;
}

Task<> ListDraws(FingerScript& script, Step step) {
    const DrawCounts& counts = DrawPicture(script, step);
    Log::Info("[Drawing] " + Summarize(counts) + "\n" + counts.Describe());
    co_return;
}

const Verbs verbs{
    {"expect-budget", "", ExpectBudget},
    {"expect-no-world", "", ExpectNoWorld},
    {"list-draws", "", ListDraws},
};

}  // namespace
}  // namespace playtest
