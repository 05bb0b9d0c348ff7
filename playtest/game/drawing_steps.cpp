// The steps that look at the drawn picture, and count what it costs.
#include <sstream>

#include "engine/application.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/render/graphics.h"
#include "engine/render/texture.h"
#include "playtest/script/finger_script.h"

namespace playtest {
namespace {

// What a cheap phone draws 60 times a second.
constexpr int MostCalls = 70, MostTriangles = 100'000;
// A block wall has as many faces as the player has built, so its triangles are counted apart.
constexpr std::string_view BlockShader = "wall_block";

const DrawCounts& DrawPicture(FingerScript& script, const Step& step) {
    if (!script.GetHost().takePicture) script.Fail(step, "only the program itself draws pictures");
    script.GetHost().takePicture({});
    return Graphics::Current().GetCounts();
}

int CountTrianglesBesidesBlocks(const DrawCounts& counts) {
    int triangles = 0;
    for (const DrawCall& call : counts.calls)
        if (!call.material || call.material->GetShader() != BlockShader) triangles += call.triangles;
    return triangles;
}

std::string Summarize(const DrawCounts& counts) {
    return Format("{0} draw calls, {1} triangles besides block walls", counts.calls.size(),
                  CountTrianglesBesidesBlocks(counts));
}

Task<> ExpectBudget(FingerScript& script, Step step) {
    const DrawCounts& counts = DrawPicture(script, step);
    if (std::ssize(counts.calls) > MostCalls || CountTrianglesBesidesBlocks(counts) > MostTriangles)
        script.Fail(step, Summarize(counts) + "\n" + counts.Describe());
    Log::Info("[Drawing] " + Summarize(counts));
    co_return;
}

Task<> ExpectNoWorld(FingerScript& script, Step step) {
    const DrawCounts& counts = DrawPicture(script, step);
    if (std::ranges::any_of(counts.calls, [](const DrawCall& call) { return bool(call.renderer); }))
        script.Fail(step, "the world is drawn\n" + counts.Describe());
    co_return;
}

Task<> ListDraws(FingerScript& script, Step step) {
    const DrawCounts& counts = DrawPicture(script, step);
    Log::Info("[Drawing] " + Summarize(counts) + "\n" + counts.Describe());
    co_return;
}

// A run that doesn't draw its frames draws one for this.
std::unique_ptr<Texture> LookAtScreen(FingerScript& script, const Step& step) {
    if (Graphics::Current().IsOpen()) return Graphics::Current().TakePicture();
    if (!script.GetHost().takePicture) script.Fail(step, "only the program itself draws pictures");
    const std::filesystem::path file = Application::Current().settings.data / "screen.png";
    script.GetHost().takePicture(file);
    std::unique_ptr<Texture> picture = Texture::FromFile(file);
    std::filesystem::remove(file);
    return picture;
}

// The step names one pixel or several, which all come from one picture. The corners of a picture are a little darker, so
// the colours need not be equal.
template <bool IsWanted>
Task<> ExpectPixel(FingerScript& script, Step step) {
    constexpr float Slack = 0.05f;
    const std::unique_ptr<Texture> picture = LookAtScreen(script, step);
    for (std::istringstream words(step.text); !words.eof();) {
        int x = 0, y = 0;
        std::string hex;
        const std::optional<Color> named = words >> x >> y >> hex ? Color::FromHex(hex) : std::nullopt;
        if (!named) script.Fail(step, "each pixel needs two numbers and a colour");
        const Color seen = picture->GetPixel(x, picture->GetHeight() - 1 - y);
        const Color apart = seen - *named;
        if ((std::max({std::abs(apart.r), std::abs(apart.g), std::abs(apart.b)}) < Slack) != IsWanted)
            script.Fail(step, Format("the colour at {0} {1} is {2}, {3}, {4}", x, y, seen.r, seen.g, seen.b));
    }
    co_return;
}

const Verbs verbs{
    {"expect-pixel", "t", ExpectPixel<true>},
    {"expect-other-pixel", "t", ExpectPixel<false>},
    {"expect-budget", "", ExpectBudget},
    {"expect-no-world", "", ExpectNoWorld},
    {"list-draws", "", ListDraws},
};

}  // namespace
}  // namespace playtest
