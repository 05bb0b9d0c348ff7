/*
 * Times the user interface: filling and laying out a long list, a frame without changes, and
 * measuring a changed label. All three start from a Screen, which builds a canvas with a scrolled
 * list and one row as a template. Fill then copies that row into the list 100 times.
 */
#include <benchmark/benchmark.h>

#include "engine/application.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/layout_groups.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/ui.h"

namespace engine {
namespace {

struct Screen {
    // Comes first, so the application exists before the constructor creates objects in it.
    Application application{{}};
    RectTransform* content;
    SceneObject* row;  // a template: 8 elements, 3 of them texts

    Screen() {
        SceneObject& root = SceneObject::Create("Canvas");
        root.ReplaceTransform<RectTransform>();
        root.AddComponent<Canvas>();
        auto& view = RectTransform::Create("List", root).Stretch();
        content = &RectTransform::Create("Content", view.GetObject()).SetAnchors({0, 1}, {1, 1});
        content->GetObject().AddComponent<VerticalGroup>().SetSizesChildren(true, false);
        // The height follows the rows, so the content grows as Fill adds them, while the width is
        // left to the anchors.
        content->GetObject().AddComponent<SizeFitter>().SetFit(SizeFitter::Fit::Free, SizeFitter::Fit::Preferred);
        view.GetObject().AddComponent<ScrollView>().SetContent(content);

        RectTransform& line = RectTransform::Create("Row", root).SetSizeDelta({900, 120});
        line.GetObject().AddComponent<Image>();
        // Odd parts are labels (1, 3, 5) and even ones images (0, 2, 4, 6). With the image of the
        // row itself that makes 8 elements.
        for (int i = 0; i < 7; ++i) {
            RectTransform& part = RectTransform::Create("Part", line.GetObject()).SetAnchor({float(i) / 7, 0.5f});
            if (i % 2)
                part.GetObject().AddComponent<Label>().SetText("Каменная кладка");
            else
                part.GetObject().AddComponent<Image>();
        }
        row = &line.GetObject();
        // Lays out the screen once, so the benchmarks don't pay for its first layout.
        application.Frame();
    }
    void Fill() {
        for (int i = 0; i < 100; ++i) SceneObject::Instantiate(*row, &content->GetObject());
    }
};

// Building and laying out a list of 100 rows of 8 elements.
void layout_100_rows(benchmark::State& state) {
    Screen screen;
    for (auto _ : state) {
        screen.Fill();
        Ui::Current().Update();
        // Clearing the list isn't timed. The loop below ends only because DestroyNow takes the
        // child out of the list at once, and it starts from the back. The frame after it lets the
        // screen settle while it's empty.
        state.PauseTiming();
        while (!screen.content->GetObject().GetChildren().empty())
            screen.content->GetObject().GetChildren().back()->DestroyNow();
        screen.application.Frame();
        state.ResumeTiming();
    }
}
BENCHMARK(layout_100_rows)->Unit(benchmark::kMicrosecond);

// A frame of a full screen in which nothing changed.
void layout_idle(benchmark::State& state) {
    Screen screen;
    screen.Fill();
    // Ten frames work off the changes made by Fill before the timing starts.
    for (int i = 0; i < 10; ++i) screen.application.Frame();
    for (auto _ : state) screen.application.Frame();
}
BENCHMARK(layout_idle)->Unit(benchmark::kMicrosecond);

// Changing and measuring one label of 20 characters.
void text_change(benchmark::State& state) {
    Screen screen;
    Label& label = RectTransform::Create("Label", *screen.row).GetObject().AddComponent<Label>();
    const std::string texts[] = {"12 345 coins are left", "Level 7 of the tower!"};
    int i = 0;
    for (auto _ : state) {
        // The two texts alternate, starting with the second, so each call is a real change and the
        // size has to be measured anew.
        label.SetText(texts[++i % 2]);
        benchmark::DoNotOptimize(label.GetPreferredSize());
    }
}
BENCHMARK(text_change)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine
