#pragma once
// Screen limits say how far markers stay from each border of the screen, in pixels.

#include "engine/base/object.h"
#include "game/names.h"

namespace game {

class IScreenLimits {
public:
    virtual ~IScreenLimits() = default;
    virtual float DownIndent() const = 0;
    virtual float UpIndent() const = 0;
    virtual float LeftIndent() const = 0;
    virtual float RightIndent() const = 0;
};

class ConstScreenLimits : public Object, public IScreenLimits {
    REFLECTED(ConstScreenLimits, Object, IScreenLimits)
    static void Describe(Fields<ConstScreenLimits>& fields);

public:
    float DownIndent() const override { return _downIndent; }
    float UpIndent() const override { return _upIndent; }
    float LeftIndent() const override { return _leftIndent; }
    float RightIndent() const override { return _rightIndent; }

private:
    float _downIndent = 0, _upIndent = 0, _leftIndent = 0, _rightIndent = 0;
};

// Each indent is a percentage of the screen's height or width.
class RelativeScreenLimits : public Object, public IScreenLimits {
    REFLECTED(RelativeScreenLimits, Object, IScreenLimits)
    static void Describe(Fields<RelativeScreenLimits>& fields);

public:
    float DownIndent() const override;
    float UpIndent() const override;
    float LeftIndent() const override;
    float RightIndent() const override;

private:
    float _downIndentPercent = 0, _upIndentPercent = 0, _leftIndentPercent = 0, _rightIndentPercent = 0;
};

// Each indent is such a percentage and a number of pixels besides.
class ComplexScreenLimits : public RelativeScreenLimits {
    REFLECTED(ComplexScreenLimits, RelativeScreenLimits)
    static void Describe(Fields<ComplexScreenLimits>& fields);

public:
    float DownIndent() const override { return _constDownIndent + RelativeScreenLimits::DownIndent(); }
    float UpIndent() const override { return _constUpIndent + RelativeScreenLimits::UpIndent(); }
    float LeftIndent() const override { return _constLeftIndent + RelativeScreenLimits::LeftIndent(); }
    float RightIndent() const override { return _constRightIndent + RelativeScreenLimits::RightIndent(); }

private:
    float _constDownIndent = 0, _constUpIndent = 0, _constLeftIndent = 0, _constRightIndent = 0;
};

}  // namespace game
