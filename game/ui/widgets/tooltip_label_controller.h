#pragma once
#include <string>

#include "engine/scene/component.h"
#include "game/names.h"

namespace engine {
class Label;
}

namespace game {

class ABTestManager;

// This component writes the text of a tooltip, which an A/B test may replace with another one.
class TooltipLabelController : public Component {
    REFLECTED(TooltipLabelController, Component)
    static void Describe(Fields<TooltipLabelController>& fields);

public:
    void SetText();

private:
    void Construct(Needs needs) { needs.IfThere(_abTestManager); }

    const Type* _boolABTestData = nullptr;  // The class of the test, an IBoolABTest.
    std::string _text, _abTestText;         // The keys of the text with the test off and on.
    Ref<Label> _textField;
    ABTestManager* _abTestManager = nullptr;
};

}  // namespace game
