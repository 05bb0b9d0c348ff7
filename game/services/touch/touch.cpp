/*
 * Folds the samples of one finger into its record, and raises Press, Hold or Release only when all
 * fields are up to date.
 */
#include "game/services/touch/touch.h"

#include <utility>

#include "engine/base/clock.h"

namespace game {

vec2 Touch::Delta() const { return _frame == Clock::Current().GetFrame() ? _delta : vec2(0); }

void Touch::Update(const Pointer& pointer) {
    const bool hadContact = std::exchange(_contact, pointer.Contact);
    _currentPosition = pointer.Position;
    if (_contact && !hadContact) _initPosition = _finalPosition = pointer.Position;
    if (!_contact) _finalPosition = pointer.Position;
    _absoluteDelta = pointer.Position - _initPosition;
    // Delta() still compares with the old _frame here, so samples of one frame add up, 3 and 4 to
    // 7, and a new frame starts from zero. _frame must therefore change afterwards.
    _delta = Delta() + pointer.Delta;
    _frame = Clock::Current().GetFrame();
    _pressure = pointer.Pressure;
    (!_contact ? Release : hadContact ? Hold : Press).Raise(*this);
}

}  // namespace game
