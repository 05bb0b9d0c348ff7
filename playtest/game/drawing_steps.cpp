// The steps that look at the drawn picture, and count what it costs.
#include <sstream>

#include "engine/application.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/render/graphics.h"
#include "engine/render/texture.h"
#include "engine/scene/scene_object.h"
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

bool KeepsBudget(const DrawCounts& counts) {
    return std::ssize(counts.calls) <= MostCalls && CountTrianglesBesidesBlocks(counts) <= MostTriangles;
}

// Logs each picture that costs more than all before it, and logs it as an error when it is over the budget.
class BudgetWatch : public Component {
    REFLECTED(BudgetWatch, Component)
protected:
    void OnUpdate() override {
        const DrawCounts& counts = Graphics::Current().GetCounts();
        const int calls = int(counts.calls.size()), triangles = CountTrianglesBesidesBlocks(counts);
        if (calls <= _mostCalls && triangles <= _mostTriangles) return;
        _mostCalls = std::max(_mostCalls, calls);
        _mostTriangles = std::max(_mostTriangles, triangles);
        if (KeepsBudget(counts))
            Log::Info("[Drawing] The dearest picture so far: " + Summarize(counts));
        else
            Log::Error("[Drawing] A picture is over the budget: " + Summarize(counts) + "\n" + counts.Describe());
    }

private:
    int _mostCalls = 0, _mostTriangles = 0;
};
REGISTER(BudgetWatch)

// Drawing by software is slow, so the game goes on with fewer frames, and without smoothed borders.
Task<> WatchBudget(FingerScript& script, Step step) {
    constexpr float FramesPerSecond = 12;
    DrawPicture(script, step);  // The program makes its context for the first picture, and keeps it.
    Graphics& graphics = Graphics::Current();
    if (!graphics.IsOpen()) graphics.Open();
    graphics.GetQuality().samples = 1;
    Application::Current().frameRate = FramesPerSecond;
    SceneObject& watch = SceneObject::Create("Budget watch");
    watch.KeepAcrossScenes();
    watch.AddComponent<BudgetWatch>();
    co_return;
}

Task<> ExpectBudget(FingerScript& script, Step step) {
    const DrawCounts& counts = DrawPicture(script, step);
    if (!KeepsBudget(counts)) script.Fail(step, Summarize(counts) + "\n" + counts.Describe());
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
    {"expect-pixel", "t", ExpectPixel<true>}, {"expect-other-pixel", "t", ExpectPixel<false>},
    {"expect-budget", "", ExpectBudget},      {"watch-budget", "", WatchBudget},
    {"expect-no-world", "", ExpectNoWorld},   {"list-draws", "", ListDraws},
};

}  // namespace
}  // namespace playtest
