#pragma once
// Weighs samples as the ear does, before their loudness is measured (ITU-R BS.1770). Each channel needs filters of its
// own.
#include <array>
#include <cmath>
#include <numbers>

#include "engine/audio/audio_clip.h"

namespace engine {

class EarFilter {
public:
    // The head makes high tones up to 4 dB louder.
    static EarFilter OfHead() { return {{1.53512486, -2.69169619, 1.19839281}, {-1.69065929, 0.73248077}}; }
    // Takes away what lies below a frequency in Hz. The ear loses it gently, with a sharpness of 0.5, and a loudspeaker
    // with about 0.7.
    static EarFilter Above(double frequency, double sharpness) {
        const double turn = 2 * std::numbers::pi * frequency / SampleRate;
        const double width = std::sin(turn) / (2 * sharpness), whole = 1 + width;
        const double side = (1 + std::cos(turn)) / 2 / whole;
        return {{side, -2 * side, side}, {-2 * std::cos(turn) / whole, (1 - width) / whole}};
    }

    double Pass(double in) {
        const double out = _in[0] * in + _kept[0];
        _kept[0] = _in[1] * in - _back[0] * out + _kept[1];
        _kept[1] = _in[2] * in - _back[1] * out;
        return out;
    }

private:
    EarFilter(std::array<double, 3> in, std::array<double, 2> back) : _in(in), _back(back) {}

    std::array<double, 3> _in;
    std::array<double, 2> _back;
    double _kept[2]{};
};

}  // namespace engine
