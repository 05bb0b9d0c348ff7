// Makes the samples of a SoundScore.
#include <numbers>

#include "engine/audio/ear_filter.h"
#include "engine/audio/sound.h"
#include "engine/base/random.h"

namespace engine {

namespace {

constexpr float Tau = 2 * std::numbers::pi_v<float>;
constexpr float Silence = 6.9f;  // exp(-Silence) is 60 dB less.
constexpr int ControlStep = 16;  // samples between two changes of pitches and filters

// Glides from the first number to the last one, quickly at first and slowly at the end.
class Glide {
public:
    // Only the first and the last number count. Both are raised to at least 1 so that the
    // logarithm stays finite. Without any numbers At returns 0.
    Glide(const std::vector<float>& ends, float seconds) : _seconds(seconds) {
        if (ends.empty()) return;
        _to = ends.back();
        _ratio = std::log(std::max(ends.front(), 1.f) / std::max(_to, 1.f));
    }
    // The distance to the last number shrinks on a logarithmic scale, as pitch is heard. From 400
    // to 100 in one second, At(0) gives 400, At(0.5) about 121 and At(1) about 103.
    float At(float time) const {
        return _ratio == 0 ? _to : std::max(_to, 1.f) * std::exp(_ratio * std::exp(-4 * time / _seconds));
    }

private:
    float _seconds;
    float _to = 0;
    float _ratio = 0;
};

// A state-variable filter, whose _s1 and _s2 carry the signal from one sample to the next. Tune
// changes only the coefficients, so it may be called in the middle of a sound, but it must come
// before the first Pass.
class Filter {
public:
    enum Kind { Low, High, Band };

    void Tune(float frequency, float resonance) {
        // The tangent grows without limit towards half the sample rate, so the cutoff stops at
        // 0.45 of it.
        const float g = std::tan(std::numbers::pi_v<float> * std::min(frequency / SampleRate, 0.45f));
        // Resonance 0 gives a damping of 1.41, which has no peak at the cutoff; resonance 1 leaves
        // 0.05, a sharp peak.
        _damping = 1.41f - 1.36f * resonance;
        _a1 = 1 / (1 + g * (g + _damping));
        _a2 = g * _a1;
        _a3 = g * _a2;
    }
    float Pass(float in, Kind kind) {
        const float v3 = in - _s2;
        const float band = _a1 * _s1 + _a2 * v3, low = _s2 + _a2 * _s1 + _a3 * v3;
        _s1 = 2 * band - _s1;
        _s2 = 2 * low - _s2;
        // The damping factor keeps the band output at gain 1 in its centre, however strong the
        // resonance is.
        return kind == Low ? low : kind == Band ? band * _damping : in - _damping * band - low;
    }

private:
    float _damping = 1, _a1 = 0, _a2 = 0, _a3 = 0, _s1 = 0, _s2 = 0;
};

// Rounds the jumps of a saw or square wave, which would otherwise cause aliasing (PolyBLEP).
float RoundStep(float phase, float advance) {
    // Just after the jump the result runs from -1 to 0, just before it from 0 to 1. A saw
    // subtracts it, so both sides of its jump meet at 0. An advance of 0 enters neither branch, so
    // nothing is divided by it.
    if (phase < advance) {
        const float t = phase / advance;
        return t + t - t * t - 1;
    }
    if (phase > 1 - advance) {
        const float t = (phase - 1) / advance;
        return t * t + t + t + 1;
    }
    return 0;
}

// The phase must lie from 0 up to 1. The shift, in radians, bends only the sine.
float GetWave(SoundVoice::Wave wave, float phase, float advance, float shift) {
    using enum SoundVoice::Wave;
    switch (wave) {
        case Triangle:
            return 4 * std::abs(phase - 0.5f) - 1;
        case Saw:
            return 2 * phase - 1 - RoundStep(phase, advance);
        case Square: {
            // A square falls half a cycle after it rises, so the same rounding is applied again at
            // a phase moved by half.
            const float half = phase < 0.5f ? phase + 0.5f : phase - 0.5f;
            return (phase < 0.5f ? 1.f : -1.f) + RoundStep(phase, advance) - RoundStep(half, advance);
        }
        default:
            return std::sin(Tau * phase + shift);
    }
}

// Adds to what the line already holds, so several tones can be laid over each other. The loudness
// drops by the factor exp(-fall) per second.
void AddTone(std::vector<float>& line, const SoundVoice& voice, float tuning, float volume, float fall) {
    const Glide pitch(voice.pitch, voice.glide > 0 ? voice.glide : voice.decay);
    float phase = 0, second = 0, advance = 0, shift = 0;
    float loudness = volume;
    const float softer = std::exp(-fall / SampleRate);
    for (size_t i = 0; i < line.size(); ++i) {
        if (i % ControlStep == 0) {
            const float time = float(i) / SampleRate;
            float frequency = pitch.At(time) * tuning;
            if (voice.vibrato.y > 0)
                frequency *= std::exp2(voice.vibrato.y / 12 * std::sin(Tau * time * voice.vibrato.x));
            // Too close to half the sample rate a tone would alias, so it ends here for the rest
            // of the line.
            if (frequency > SampleRate * 0.45f) return;
            advance = frequency / SampleRate;
        }
        if (voice.modulation.y > 0) {
            shift = voice.modulation.y * std::sin(Tau * second);
            second += advance * voice.modulation.x;
            // The modulator may advance by more than a whole cycle per sample, so floor is needed;
            // the main phase advances by 0.45 at most, and one subtraction is enough.
            second -= std::floor(second);
        }
        line[i] += loudness * GetWave(voice.wave, phase, advance, shift);
        phase += advance;
        if (phase >= 1) phase -= 1;
        loudness *= softer;
    }
}

// Filters the line in place, with a fresh filter for each call. An empty list of frequencies
// leaves the line as it is.
void Pass(std::vector<float>& line, const std::vector<float>& frequencies, const SoundVoice& voice, float tuning,
          Filter::Kind kind) {
    if (frequencies.empty()) return;
    const Glide frequency(frequencies, voice.glide > 0 ? voice.glide : voice.decay);
    Filter filter;
    for (size_t i = 0; i < line.size(); ++i) {
        // The first sample is a control step too, so the filter is tuned before its first Pass.
        if (i % ControlStep == 0) filter.Tune(frequency.At(float(i) / SampleRate) * tuning, voice.resonance);
        line[i] = filter.Pass(line[i], kind);
    }
}

std::vector<float> Play(const SoundStrike& strike, RandomStream& random) {
    const SoundVoice& voice = *strike.voice;
    const float hold = voice.hold + strike.hold;
    std::vector<float> line(size_t((voice.attack + hold + voice.decay) * SampleRate));
    const bool isNoise = voice.wave == SoundVoice::Wave::Noise;
    if (isNoise) {
        // All strikes draw from one stream, so their order and lengths decide which noise each one
        // gets.
        for (float& value : line) value = random.Range(-1.f, 1.f);
    } else {
        AddTone(line, voice, strike.tuning, 1, 0);
        for (size_t i = 0; i < voice.partials.size(); ++i) {
            const float ratio = voice.partials[i];
            // Partials start at 1/1.5, 1/2.5 and so on of the main tone. Higher ones fade sooner:
            // a ratio of 4 loses another 60 dB per decay time on top of the envelope below.
            AddTone(line, voice, strike.tuning * ratio, 1 / (i + 1.5f), Silence / voice.decay * (std::sqrt(ratio) - 1));
        }
    }

    // Noise has no pitch of its own, so a note's pitch moves its filters.
    const float tuning = isNoise ? strike.tuning : 1;
    Pass(line, voice.band, voice, tuning, Filter::Band);
    Pass(line, voice.low, voice, tuning, Filter::Low);
    Pass(line, voice.high, voice, tuning, Filter::High);

    // After voice.decay seconds these factors multiply to exp(-Silence), so the line ends about 60
    // dB down.
    const float softer = std::exp(-Silence / (voice.decay * SampleRate));
    float loudness = 1;
    for (size_t i = 0; i < line.size(); ++i) {
        const float time = float(i) / SampleRate;
        const float rise = time < voice.attack ? time / voice.attack : 1;
        if (time > voice.attack + hold) loudness *= softer;
        float value = line[i] * rise * loudness;
        // The drive comes after the envelope, so a sound gets less distorted as it fades. The
        // strike's volume comes after the drive and doesn't change the colour.
        if (voice.drive > 0) value = std::tanh(value * (1 + voice.drive));
        line[i] = value * strike.volume;
    }
    return line;
}

struct Stereo {
    std::vector<float> left, right;
};

// An all-pass filter, which blurs a sound and keeps its colour.
class Blur {
public:
    // The length must be at least 1, because Pass reads a slot at once.
    explicit Blur(size_t length) : _line(length) {}
    float Pass(float in) {
        float& slot = _line[_place];
        const float old = slot;
        slot = in + 0.65f * old;
        _place = _place + 1 < _line.size() ? _place + 1 : 0;
        // A single 1 comes out as -0.65 at once, then as 0.58 and 0.38 after one and two lengths.
        return old - 0.65f * slot;
    }

private:
    std::vector<float> _line;
    size_t _place = 0;
};

// Reverberation by a feedback delay network of eight lines, which a Householder matrix mixes.
class Room {
public:
    Room(float seconds, float low) {
        // The lengths have no common divisors, so the echoes of different lines seldom coincide.
        constexpr int Lengths[Ways] = {1187, 1601, 2053, 2251, 2707, 3089, 3571, 4003};
        for (int i = 0; i < Ways; ++i) {
            _ways[i].resize(Lengths[i]);
            // A longer line loses more on each trip, so all lines fall by 60 dB in the same number
            // of seconds.
            _back[i] = std::exp(-Silence * Lengths[i] / (seconds * SampleRate));
        }
        _softening = 1 - std::exp(-Tau * low / SampleRate);
    }

    // Adds the reverberation to the sound in place. With volume 0 the sound stays the same, but
    // the lines still fill.
    void Pass(Stereo& sound, float volume) {
        for (size_t i = 0; i < sound.left.size(); ++i) {
            float out[Ways], sum = 0;
            for (int way = 0; way < Ways; ++way) {
                // This slot was written a full line length ago. It must be read before the loop
                // below overwrites it, which uses _place - 1 because _place has moved on by then.
                const float arrived = _ways[way][_place % _ways[way].size()];
                _soft[way] += _softening * (arrived - _soft[way]);
                out[way] = _soft[way];
                sum += out[way];
            }
            ++_place;
            float in[2] = {sound.left[i], sound.right[i]};
            for (int side = 0; side < 2; ++side)
                for (Blur& blur : _blurs[side]) in[side] = blur.Pass(in[side]);
            // Even lines take the left side and odd ones the right. Subtracting a quarter of the
            // sum mixes them without changing the energy: a lone 1 becomes 0.75 in its own line
            // and -0.25 in the seven others.
            for (int way = 0; way < Ways; ++way)
                _ways[way][(_place - 1) % _ways[way].size()] = in[way % 2] + _back[way] * (out[way] - sum * 2 / Ways);
            sound.left[i] += volume * (out[0] - out[2] + out[4] - out[6]);
            sound.right[i] += volume * (out[1] - out[3] + out[5] - out[7]);
        }
    }

private:
    static constexpr int Ways = 8;
    std::vector<float> _ways[Ways];
    float _back[Ways];
    float _soft[Ways]{};
    float _softening;
    size_t _place = 0;
    Blur _blurs[2][3] = {{Blur(142), Blur(379), Blur(683)}, {Blur(107), Blur(277), Blur(751)}};
};

// Returns the loudness of the loudest tenth of a second. It is weighted for the ear as in ITU-R BS.1770, but with less
// bass, which the small speakers of a phone hardly play.
float GetLoudness(const Stereo& sound) {
    constexpr size_t Part = SampleRate / 40;
    // The spare parts hold an incomplete last part and give even the shortest sound one full
    // window of four.
    std::vector<float> parts(sound.left.size() / Part + 4);
    for (const auto* side : {&sound.left, &sound.right}) {
        EarFilter head = EarFilter::OfHead(), speaker = EarFilter::Above(150, 0.707);
        for (size_t i = 0; i < side->size(); ++i) {
            const double heard = speaker.Pass(head.Pass((*side)[i]));
            parts[i / Part] += float(heard * heard);
        }
    }
    float loudest = 0;
    for (size_t i = 0; i + 3 < parts.size(); ++i)
        loudest = std::max(loudest, parts[i] + parts[i + 1] + parts[i + 2] + parts[i + 3]);
    // The mean covers both sides and the whole window, so a sound shorter than the window counts
    // as quieter.
    return std::sqrt(loudest / (2 * 4 * Part));
}

}  // namespace

AudioSamples SoundScore::Make() const {
    const std::vector<SoundStrike> strikes = Arrange();
    // At least one sample, because the wrapping below divides by the length.
    const size_t length = std::max<size_t>(size_t(Measure(strikes) * SampleRate), 1);
    Stereo sound{std::vector<float>(length), std::vector<float>(length)};
    RandomStream random(uint64_t(seed), 2);
    for (const SoundStrike& strike : strikes) {
        const std::vector<float> line = Play(strike, random);
        // The squares of both factors add up to 1, so panning keeps the power: -1 is all left, 0
        // gives 0.71 to each side, 1 is all right.
        const float angle = (strike.voice->pan + 1) * std::numbers::pi_v<float> / 4;
        const float left = std::cos(angle), right = std::sin(angle);
        size_t place = size_t(std::max(strike.at, 0.0) * SampleRate);
        for (const float value : line) {
            // In a loop the tail of a late strike goes on at the beginning; otherwise it is cut
            // off.
            if (place >= length) {
                if (!loops) break;
                place %= length;
            }
            sound.left[place] += value * left;
            sound.right[place++] += value * right;
        }
    }
    if (room > 0) {
        Room walls(roomLength, roomLow);
        if (loops) {  // The reverberation of the end is heard at the beginning.
            Stereo before = sound;
            // This pass only fills the delay lines, and its copy is dropped. The next pass then
            // starts with the tail in them.
            walls.Pass(before, 0);
        }
        walls.Pass(sound, room);
    }

    // All sounds get the same loudness, except clicks, whose peaks would become too high.
    constexpr float Level = 0.22f, HighestPeak = 1.2f;
    float peak = 1e-6f;
    for (const auto* side : {&sound.left, &sound.right})
        for (const float value : *side) peak = std::max(peak, std::abs(value));
    // A click with loudness 0.02 and peak 0.9 would need a gain of 11, but gets 1.33. The small
    // minimums keep the gain finite for silence.
    const float gain = std::min(Level / std::max(GetLoudness(sound), 1e-6f), HighestPeak / peak);
    // A loop isn't faded, since that would leave a gap where it starts again.
    const size_t fade = loops ? 0 : std::min<size_t>(length, SampleRate / 100);
    AudioSamples samples;
    samples.reserve(length * 2);
    for (size_t i = 0; i < length; ++i) {
        const float end = length - i < fade ? float(length - i) / fade : 1;
        for (const float value : {sound.left[i], sound.right[i]}) {
            // Peaks are limited softly.
            constexpr float Knee = 0.6f;
            const float loud = std::abs(value * gain * end);
            // Below the knee nothing changes. The highest peak, 1.2, becomes about 0.93, so the
            // result fits into 16 bits.
            const float held = loud < Knee ? loud : Knee + (0.95f - Knee) * std::tanh((loud - Knee) / (0.95f - Knee));
            samples.push_back(int16_t(std::copysign(held, value) * 32767));
        }
    }
    return samples;
}

}  // namespace engine
