#pragma once
// Lets a scroll view come to rest on one of its pages: the children of its content. Buttons that turn the pages
// stand on BtnLayer (game/core/layers.h) and call "#Pages:scroll_snap.next" or ".back".
#include <vector>

#include "engine/ui/scroll_view.h"
#include "game/ui/buttons/button.h"

namespace game {

class scroll_snap : public Component {
    REFLECTED(scroll_snap, Component)
    static void Describe(Fields<scroll_snap>& fields);

public:
    Event<int> OnTargetChanged;  // the index of the page that it goes to

    void next();
    void back();
    void ChangeInDrag(int page);

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    float GetValue() const;  // where the view is, 0 to 1
    void SetValue(float value);
    bool IsPointerOverUIElement() const;
    void pointer_down();
    void pointer_up();

    Ref<ScrollView> sr;
    int start_index = 0;
    Ref<Button> _next, _back;  // the buttons on which the template binds next and back

    std::vector<float> pos;  // the value of each page
    float distance = 1;      // between two of them
    int in_drag = 0;         // the page that it goes to
    float mouse_down_time = 0;
    float on_down_value = 0, last_value = 0;
    bool is_mouse_down = false, ok_to_lerp = false;
    int frames_to_10 = 0;
};

}  // namespace game
