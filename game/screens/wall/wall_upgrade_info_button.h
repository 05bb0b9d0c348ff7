#pragma once
// This widget of the home screen shows the wall's next build job. A tap on it opens the wall at that job's slot.
#include <limits>

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/ui/buttons/button.h"

namespace game {

class WallUpgradeInfoButton : public Component {
    REFLECTED(WallUpgradeInfoButton, Component)
    static void Describe(Fields<WallUpgradeInfoButton>& fields);

protected:
    void OnEnable() override;
    void OnUpdate() override { Refresh(); }

private:
    void Construct(Needs needs) { needs(_uiManager); }
    void Refresh();
    void ShowIcon(int level);
    void ShowTime(int64_t seconds);
    void OpenJob();

    Ref<SceneObject> _target;  // It is active while there is a job.
    Ref<Button> _button;
    Ref<Label> _timerText;
    Ref<Image> _fill, _icon;
    // The claim mark replaces the timer when the time is up, and stays until the widget is enabled again.
    Ref<SceneObject> _claim, _timer;

    UiManager* _uiManager = nullptr;
    int64_t _shownSeconds = std::numeric_limits<int64_t>::min();
    int _shownTarget = std::numeric_limits<int>::min();
    Ref<Sprite> _defaultIcon;  // for a level without an icon
    bool _defaultIconCached = false;
};

}  // namespace game
